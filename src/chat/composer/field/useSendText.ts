import { usePathname } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { MessageType } from '@/ai';
import { useAssets } from '@/core/balance';
import { selectedTopicAtom, store, useAtomValue } from '@/core/state';
import { toast } from '@/platform/toast';
import type { SubmitOptions } from '../../session/types';
import type { ChatBarProps } from '../types';
import type { useComposerText } from './useComposerText';

/** Characters of one message. */
export const MAX_TEXT_LENGTH = 300;

interface SendTextInput {
  writing: ReturnType<typeof useComposerText>;
  handleSubmit: ChatBarProps['handleSubmit'];
  quotedMessage?: ChatBarProps['quotedMessage'];
  /** The text was not refused. Its check may still be under way. */
  onSent: (text: string, answer: unknown) => void;
}

/** Sends what the user has written, or a topic. The words of a refused text come back. */
export function useSendText({
  writing,
  handleSubmit,
  quotedMessage,
  onSent,
}: SendTextInput): () => void {
  const { t } = useTranslation();
  const { assets, balance } = useAssets();

  /** Sends what stands in the field, or a topic in place of it. */
  const submit = async (text: string, topic?: SubmitOptions['topic']) => {
    const content = text.trim();
    const answer = handleSubmit(content, assets && balance, MessageType.Text, {
      ...(quotedMessage && { quotedMessage }),
      ...(topic && { topic }),
    });
    // A text that is refused at once never leaves its field.
    if (answer === false) {
      if (topic) writing.restore(content);
      return;
    }
    if (!topic) writing.takeOut(text);
    const settled = await answer;
    if (settled === false) writing.restore(content);
    else onSent(content, settled);
  };

  useChosenTopic((topic, content) => void submit(content, topic));

  return () => {
    // A second press may come before the field is drawn again.
    const text = writing.finish();
    const { length } = text.trim();
    if (!length) writing.takeOut(text);
    else if (length <= MAX_TEXT_LENGTH) void submit(text);
    else {
      const refusal = t('消息最多{{max}}个字，请删减后再发送', { max: MAX_TEXT_LENGTH });
      toast.error(refusal, { id: 'composer-text' });
    }
  };
}

/** A topic from the page of topics is sent in the chat with a role that is open, or opens next. */
function useChosenTopic(send: (topic: SubmitOptions['topic'], content: string) => void) {
  const topic = useAtomValue(selectedTopicAtom);
  const isOpen = usePathname() === '/chat';
  const sendTopic = useEffectEvent(send);
  useEffect(() => {
    const content = typeof topic?.content === 'string' ? topic.content.trim() : '';
    if (!topic || !content || !isOpen) return undefined;
    // The page that the topic comes from has to be gone first.
    const timer = setTimeout(() => {
      store.set(selectedTopicAtom, null);
      sendTopic(topic, content);
    });
    return () => clearTimeout(timer);
  }, [topic, isOpen]);
}
