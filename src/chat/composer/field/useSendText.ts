import { useNavigation, usePathname } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { MessageType } from '@/ai';
import { useAssets } from '@/core/balance';
import { runInBackground } from '@/core/diagnostics';
import { atomStore, selectedTopicAtom, useAtomValue } from '@/core/state';
import { toast } from '@/platform/toast';
import type { TextMessageOptions } from '../../session/types';
import type { ChatBarProps, SendResult } from '../types';
import type { ComposerText } from './useComposerText';

export const MAX_MESSAGE_TEXT_LENGTH = 300;

type ChatTopic = TextMessageOptions['topic'];

interface SendTextOptions extends Pick<ChatBarProps, 'handleSubmit' | 'quotedMessage'> {
  composerText: ComposerText;
  /**
   * Called when the chat has accepted a text, with the result of `handleSubmit`. Moderation may
   * still refuse that text later.
   */
  onSent: (text: string, result: SendResult) => Promise<void>;
}

/**
 * Returns a function that sends the draft. Also sends the topic that the user has chosen on the
 * topic page. Texts that could not be sent are put back into the draft.
 */
export function useSendText({
  composerText,
  handleSubmit,
  quotedMessage,
  onSent,
}: SendTextOptions): () => void {
  const { t } = useTranslation();
  const { assets, balance } = useAssets();
  // Until the assets are loaded, `balance` is 0. Pass undefined instead, so that the chat does not
  // refuse the text because of a low balance.
  const knownBalance = assets ? balance : undefined;

  const submit = (text: string, topic?: ChatTopic): SendResult => {
    const options: TextMessageOptions = {};
    if (quotedMessage) options.quotedMessage = quotedMessage;
    if (topic) options.topic = topic;
    return handleSubmit(text, knownBalance, MessageType.Text, options);
  };

  /**
   * Waits until the chat has accepted a text. If the chat refuses the text or fails, puts the text
   * into the draft, so that the user can try again. Call this only if the draft does not contain
   * the text. Rejects with the error of the chat.
   */
  const finishSending = async (text: string, submitted: SendResult) => {
    let result: SendResult = false;
    try {
      result = await submitted;
    } finally {
      if (result === false) composerText.restoreText(text);
    }
    if (result !== false) await onSent(text, result);
  };

  const submitDraft = async (draft: string) => {
    const text = draft.trim();
    const submitted = submit(text);
    // The chat has refused the text immediately, for example because of a low balance. The text is
    // still in the field.
    if (submitted === false) return;
    composerText.removeSentText(draft);
    await finishSending(text, submitted);
  };

  useSendTopicWhenChosen((topic, text) => {
    // An async function, so that `finishSending` also handles an error that `submit` throws.
    const submitTopic = async () => submit(text, topic);
    runInBackground(finishSending(text, submitTopic()), {
      module: 'composer',
      operation: 'sendTopic',
    });
  });

  return () => {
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
  };
}

/** Calls `sendTopic` when the user has chosen a topic on the topic page and is back in the chat. */
function useSendTopicWhenChosen(sendTopic: (topic: ChatTopic, text: string) => void): void {
  const topic = useAtomValue(selectedTopicAtom);
  const navigation = useNavigation();
  // Send the topic only while a 1:1 chat is open, because groups do not support topics. The path of
  // a group chat is not "/chat".
  const isChatOpen = usePathname() === '/chat';
  const send = useEffectEvent(sendTopic);
  useEffect(() => {
    const text = typeof topic?.content === 'string' ? topic.content.trim() : '';
    if (!topic || !text || !isChatOpen) return undefined;
    // Use a timeout, because adding a message immediately would delay the transition from the topic
    // page to the chat.
    const timer = setTimeout(() => {
      // All chats in the navigation stack run this effect, but only the visible chat may send the
      // topic.
      if (!navigation.isFocused()) return;
      atomStore.set(selectedTopicAtom, null);
      send(topic, text);
    });
    return () => clearTimeout(timer);
  }, [topic, isChatOpen, navigation]);
}
