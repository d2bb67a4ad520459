import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { LocalMessage } from '@/model';
import { createPageTracker, type AnalyticsPageInfo } from './pageTracker';

interface ConfirmMessageRecallInput {
  /**
   * Recalls a message, and shows errors to the user. Resolves to false if this has failed, or if
   * the message is already being recalled, for example after a double press.
   */
  recallMessage: (messageId: string) => Promise<boolean>;
  page?: AnalyticsPageInfo;
}

export function useConfirmMessageRecall({ recallMessage, page }: ConfirmMessageRecallInput) {
  const { t } = useTranslation();
  /** The message that the user is asked about. Undefined while the modal is closed. */
  const [message, setMessage] = useState<LocalMessage>();
  const report = createPageTracker(page);
  const modalInfo = { id: 'withdraw', title: t('撤回消息？') };

  return {
    isAsking: message !== undefined,
    title: modalInfo.title,
    open(messageToRecall: LocalMessage): void {
      setMessage(messageToRecall);
      report.view('popup_window_view', { content_info: modalInfo });
    },
    cancel(): void {
      report.click('popup_window_click', { content_info: { ...modalInfo, content: 'cancel' } });
      setMessage(undefined);
    },
    async confirm(): Promise<void> {
      if (!message) return;
      report.click('popup_window_click', { content_info: { ...modalInfo, content: 'confirm' } });
      setMessage(undefined);
      const isRecalled = await recallMessage(message.id);
      if (!isRecalled) return;
      report.click('send_message', {
        content_info: { id: message.id, type: 'MESSAGE' },
        content_add_info: { type: 'withdraw' },
      });
    },
  };
}
