import type { PrimitiveAtom } from 'jotai';
import { useTranslation } from 'react-i18next';
import { MessageType } from '@/ai';
import { useAssets } from '@/core/balance';
import { runInBackground } from '@/core/diagnostics';
import type { QuotedMessage } from '@/model';
import { toast } from '@/platform/toast';
import { insertAboveDraft } from '../../session/draft';
import type { TextMessageOptions } from '../../session/types';
import type { ChatBarProps, SubmitResult } from '../types';
import type { ComposerText } from './useComposerText';

export const MAX_MESSAGE_TEXT_LENGTH = 300;

interface SentText {
  messageId: string;
  text: string;
  quotedMessage?: QuotedMessage;
}

interface SendTextOptions {
  handleSubmit: ChatBarProps['handleSubmit'];
  quotedMessage?: QuotedMessage;
  draftAtom: PrimitiveAtom<string>;
  composerText: ComposerText;
  /** Called when the chat has accepted a text. Moderation may still refuse the text later. */
  onSent: (sent: SentText) => Promise<void>;
}

/**
 * Returns a function that sends the draft, and a function that sends a topic. Texts that could not
 * be sent are put into the draft.
 */
export function useSendText({
  handleSubmit,
  quotedMessage,
  draftAtom,
  composerText,
  onSent,
}: SendTextOptions) {
  const { t } = useTranslation();
  const { assets, balance } = useAssets();
  // Until the assets are loaded, `balance` is 0. Pass undefined instead, so that the chat does not
  // refuse the text because of a low balance.
  const knownBalance = assets ? balance : undefined;

  const submit = (text: string, topic?: TextMessageOptions['topic']) =>
    handleSubmit(text, knownBalance, MessageType.Text, { quotedMessage, topic });

  /**
   * Waits until the chat has accepted or refused a text that is not in the text field. If the chat
   * has refused the text, inserts it into the draft.
   */
  const restoreUnlessSent = async (text: string, submission: Promise<SubmitResult>) => {
    let messageId: SubmitResult = false;
    try {
      messageId = await submission;
    } finally {
      if (messageId === false) insertAboveDraft(draftAtom, [text]);
    }
    if (messageId !== false) await onSent({ messageId, text, quotedMessage });
  };

  const submitDraft = async (draft: string) => {
    const text = draft.trim();
    const submission = submit(text);
    // If the chat refuses the text immediately, for example because of a low balance, leave the
    // text in the text field.
    if (submission === false) return;
    composerText.removeSentText(draft);
    await restoreUnlessSent(text, Promise.resolve(submission));
  };

  return {
    sendDraft() {
      // Read the latest draft. If the user presses twice, the rendered text may still be the text
      // that was just sent.
      const draft = composerText.getFinishedText();
      const { length } = draft.trim();
      if (length === 0) {
        // The draft is blank. Delete its spaces, so that the placeholder is visible again.
        composerText.removeSentText(draft);
      } else if (length > MAX_MESSAGE_TEXT_LENGTH) {
        const message = t('消息最多{{max}}个字，请删减后再发送', { max: MAX_MESSAGE_TEXT_LENGTH });
        toast.error(message, { id: 'composer-text' });
      } else {
        runInBackground(submitDraft(draft), { module: 'composer', operation: 'sendDraft' });
      }
    },
    sendTopic(text: string, topic: TextMessageOptions['topic']) {
      const submitTopic = async () => submit(text, topic);
      runInBackground(restoreUnlessSent(text, submitTopic()), {
        module: 'composer',
        operation: 'sendTopic',
      });
    },
  };
}
