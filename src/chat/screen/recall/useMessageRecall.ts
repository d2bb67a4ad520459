import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { LocalMessage } from '@/model';
import { createReporter, type PageRecord } from './reports';

interface MessageRecallInput {
  /** Resolves to false if the message could not be recalled. */
  recallMessage: (messageId: string) => Promise<boolean>;
  page?: PageRecord;
}

/** Asks the user to confirm before it recalls one of their messages. */
export function useMessageRecall({ recallMessage, page }: MessageRecallInput) {
  const { t } = useTranslation();
  const [message, setMessage] = useState<LocalMessage>();
  const report = createReporter(page);
  const dialog = { id: 'withdraw', title: t('撤回消息？') };

  return {
    isAsking: message !== undefined,
    title: dialog.title,
    ask(asked: LocalMessage): void {
      setMessage(asked);
      report.view('popup_window_view', { content_info: dialog });
    },
    cancel(): void {
      report.click('popup_window_click', { content_info: { ...dialog, content: 'cancel' } });
      setMessage(undefined);
    },
    async confirm(): Promise<void> {
      if (!message) return;
      report.click('popup_window_click', { content_info: { ...dialog, content: 'confirm' } });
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
