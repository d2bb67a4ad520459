import { usePathname } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { MessageType } from '@/ai';
import { useAssets } from '@/core/balance';
import { runInBackground } from '@/core/diagnostics';
import { selectedTopicAtom, store, useAtomValue } from '@/core/state';
import { toast } from '@/platform/toast';
import type { SubmitOptions } from '../../session/types';
import type { ChatBarProps, SendResult } from '../types';
import type { ComposerText } from './useComposerText';

/** The maximum number of characters in a message. */
export const MAX_TEXT_LENGTH = 300;

type Topic = SubmitOptions['topic'];

interface SendTextOptions extends Pick<ChatBarProps, 'handleSubmit' | 'quotedMessage'> {
  composerText: ComposerText;
  /** Called when the chat has accepted a text. Moderation may still refuse that text later. */
  onSent: (text: string, result: SendResult) => Promise<void>;
}

/**
 * Returns a function that sends the draft. If the text could not be sent, puts it back into the
 * draft. Also sends the topic that the user has chosen on the topic page.
 */
export function useSendText({
  composerText,
  handleSubmit,
  quotedMessage,
  onSent,
}: SendTextOptions): () => void {
  const { t } = useTranslation();
  const { assets, balance } = useAssets();

  const submit = (text: string, topic?: Topic): SendResult => {
    const options: SubmitOptions = {};
    if (quotedMessage) options.quotedMessage = quotedMessage;
    if (topic) options.topic = topic;
    return handleSubmit(text, assets && balance, MessageType.Text, options);
  };

  const finishSending = async (text: string, pendingResult: SendResult) => {
    const result = await pendingResult;
    if (result === false) composerText.restoreText(text);
    else await onSent(text, result);
  };

  const sendDraft = async (draftText: string) => {
    const text = draftText.trim();
    const result = submit(text);
    // If the chat has refused the text immediately, the text is still in the field.
    if (result === false) return;
    composerText.removeSentText(draftText);
    await finishSending(text, result);
  };

  useChosenTopic((topic, text) =>
    runInBackground(finishSending(text, submit(text, topic)), {
      module: 'composer',
      operation: 'sendTopic',
    }),
  );

  return () => {
    // Read the draft instead of the rendered text, which may be outdated if the user presses twice.
    const draftText = composerText.getFinishedText();
    const { length } = draftText.trim();
    if (length === 0) {
      composerText.removeSentText(draftText);
    } else if (length > MAX_TEXT_LENGTH) {
      const message = t('消息最多{{max}}个字，请删减后再发送', { max: MAX_TEXT_LENGTH });
      toast.error(message, { id: 'composer-text' });
    } else {
      runInBackground(sendDraft(draftText), { module: 'composer', operation: 'sendDraft' });
    }
  };
}

/** When the user returns from the topic page to a chat with a role, sends the chosen topic. */
function useChosenTopic(send: (topic: Topic, text: string) => void) {
  const topic = useAtomValue(selectedTopicAtom);
  const isChatOpen = usePathname() === '/chat';
  const sendTopic = useEffectEvent(send);
  useEffect(() => {
    const text = typeof topic?.content === 'string' ? topic.content.trim() : '';
    if (!topic || !text || !isChatOpen) return undefined;
    // Wait until the topic page has closed.
    const timer = setTimeout(() => {
      store.set(selectedTopicAtom, null);
      sendTopic(topic, text);
    });
    return () => clearTimeout(timer);
  }, [topic, isChatOpen]);
}
