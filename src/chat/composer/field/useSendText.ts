import type { PrimitiveAtom } from 'jotai';
import { useTranslation } from 'react-i18next';
import { MessageType } from '@/ai';
import { useAssets } from '@/core/balance';
import { runInBackground } from '@/core/diagnostics';
import { atomStore } from '@/core/state';
import type { QuotedMessage } from '@/model';
import { toast } from '@/platform/toast';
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

/** Adds an unsent text to the draft, above any text that the user has typed in the meantime. */
const restoreText = (draftAtom: PrimitiveAtom<string>, text: string): void =>
  atomStore.set(draftAtom, (newerText) => (newerText ? `${text}\n${newerText}` : text));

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
   * Waits for the result of `submission`. If the text was not sent, adds it to the draft, so that
   * the user can try again. Call this only when the draft does not contain the text.
   */
  const finishSending = async (text: string, submission: SubmitResult | Promise<SubmitResult>) => {
    let messageId: SubmitResult;
    try {
      messageId = await submission;
    } catch (error) {
      restoreText(draftAtom, text);
      throw error;
    }
    if (messageId === false) restoreText(draftAtom, text);
    else await onSent({ messageId, text, quotedMessage });
  };

  const submitDraft = async (draft: string) => {
    const text = draft.trim();
    const submission = submit(text);
    // The chat refuses some texts immediately, for example because of a low balance. These texts
    // are still in the text field.
    if (submission === false) return;
    composerText.removeSentText(draft);
    await finishSending(text, submission);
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
      // An async function, so that `finishSending` also handles an error that `submit` throws.
      const submitTopic = async () => submit(text, topic);
      runInBackground(finishSending(text, submitTopic()), {
        module: 'composer',
        operation: 'sendTopic',
      });
    },
  };
}
