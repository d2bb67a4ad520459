import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { LocalMessage } from '@/model';
import { ConfirmDialog } from '@/ui/kit';
import { createModalTracker, trackPress, type AnalyticsPageInfo } from './modalTracker';

/** Analytics counts recalls as a kind of sent message. */
const trackRecall = (messageId: string, page?: AnalyticsPageInfo): void =>
  trackPress(page, 'send_message', {
    content_info: { id: messageId, type: 'MESSAGE' },
    content_add_info: { type: 'withdraw' },
  });

interface RecallConfirmationInput {
  /**
   * Recalls a message, and shows errors to the user. Resolves to false if this has failed, or if
   * the message is already being recalled, for example after a double press.
   */
  recallMessage: (messageId: string) => Promise<boolean>;
  page?: AnalyticsPageInfo;
}

/** Returns a function that asks the user whether to recall a message, and the modal that asks. */
export function useRecallConfirmation({ recallMessage, page }: RecallConfirmationInput) {
  const { t } = useTranslation();
  /** Undefined while the modal is closed. */
  const [message, setMessage] = useState<LocalMessage>();
  const title = t('撤回消息？');
  const tracker = createModalTracker(page, { id: 'withdraw', title });

  const open = (messageToRecall: LocalMessage): void => {
    setMessage(messageToRecall);
    tracker.trackOpening();
  };
  const cancel = () => {
    tracker.trackButton('cancel');
    setMessage(undefined);
  };
  const confirm = async () => {
    if (!message) return;
    tracker.trackButton('confirm');
    setMessage(undefined);
    const isRecalled = await recallMessage(message.id);
    if (isRecalled) trackRecall(message.id, page);
  };

  const modal = (
    <ConfirmDialog
      show={message !== undefined}
      title={title}
      message={t('对方可能已经看过该消息')}
      confirmText={t('撤回')}
      onConfirm={() => void confirm()}
      onClose={cancel}
    />
  );
  return { open, modal };
}
