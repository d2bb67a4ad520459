import { usePathname } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { MessageType } from '@/ai';
import { useAssets } from '@/core/balance';
import { runInBackground } from '@/core/diagnostics';
import { atomStore, selectedTopicAtom, useAtomValue } from '@/core/state';
import { toast } from '@/platform/toast';
import type { TextMessageOptions } from '../../session/types';
import type { ChatBarProps, FalseIfNotSent, FalseIfNotSentMaybeAsync } from '../types';
import type { ComposerText } from './useComposerText';

export const MAX_TEXT_LENGTH = 300;

type ChatTopic = TextMessageOptions['topic'];

interface SendTextOptions extends Pick<ChatBarProps, 'handleSubmit' | 'quotedMessage'> {
  composerText: ComposerText;
  /** Called when the chat has accepted a text. Moderation may still refuse that text later. */
  onSent: (text: string, outcome: FalseIfNotSent) => Promise<void>;
}

/**
 * Returns functions that send the draft or a topic. Texts that could not be sent are put back into
 * the draft.
 */
export function useSendText({
  composerText,
  handleSubmit,
  quotedMessage,
  onSent,
}: SendTextOptions) {
  const { t } = useTranslation();
  const { assets, balance } = useAssets();
  // Until the assets are loaded, `balance` is 0. Pass undefined instead, so that the chat does not
  // refuse the text because of a low balance.
  const knownBalance = assets ? balance : undefined;

  /**
   * Passes the text to the chat. If the chat refuses the text, the result is `false` or a promise
   * of `false`.
   */
  const submit = (text: string, topic?: ChatTopic): FalseIfNotSentMaybeAsync => {
    const options: TextMessageOptions = {};
    if (quotedMessage) options.quotedMessage = quotedMessage;
    if (topic) options.topic = topic;
    return handleSubmit(text, knownBalance, MessageType.Text, options);
  };

  /**
   * Waits until the chat has accepted the text. If the chat refuses the text or throws an error,
   * puts the text back into the draft. Rejects with the error of the chat.
   */
  const finishSending = async (text: string, result: FalseIfNotSentMaybeAsync) => {
    let outcome: FalseIfNotSent;
    try {
      outcome = await result;
    } catch (error) {
      composerText.restoreText(text);
      throw error;
    }
    if (outcome === false) composerText.restoreText(text);
    else await onSent(text, outcome);
  };

  const submitDraft = async (draftText: string) => {
    const text = draftText.trim();
    const result = submit(text);
    const isRefusedImmediately = result === false;
    // The text stays in the field, so that the user does not lose it.
    if (isRefusedImmediately) return;
    composerText.removeSentText(draftText);
    await finishSending(text, result);
  };

  /** Turns an error that `submit` throws into a rejected promise, which `finishSending` handles. */
  const submitTopic = async (topic: ChatTopic, text: string) => submit(text, topic);

  return {
    sendDraft() {
      // Read the latest draft. If the user presses twice, the rendered text may still be the text
      // that was just sent.
      const draftText = composerText.getFinishedText();
      const { length } = draftText.trim();
      if (length === 0) {
        // The text is empty or contains only spaces. Delete the spaces, so that the placeholder is
        // visible again.
        composerText.removeSentText(draftText);
      } else if (length > MAX_TEXT_LENGTH) {
        const message = t('消息最多{{max}}个字，请删减后再发送', { max: MAX_TEXT_LENGTH });
        toast.error(message, { id: 'composer-text' });
      } else {
        runInBackground(submitDraft(draftText), { module: 'composer', operation: 'sendDraft' });
      }
    },
    sendTopic: (topic: ChatTopic, text: string) =>
      runInBackground(finishSending(text, submitTopic(topic, text)), {
        module: 'composer',
        operation: 'sendTopic',
      }),
  };
}

/** Calls `sendTopic` when the user has chosen a topic on the topic page and is back in the chat. */
export function useSendTopicWhenChosen(sendTopic: (topic: ChatTopic, text: string) => void): void {
  const topic = useAtomValue(selectedTopicAtom);
  // Topics can only be sent to a single role. Groups have another path than "/chat".
  const isChatOpen = usePathname() === '/chat';
  const send = useEffectEvent(sendTopic);
  useEffect(() => {
    const text = typeof topic?.content === 'string' ? topic.content.trim() : '';
    if (!topic || !text || !isChatOpen) return undefined;
    // Use a timeout, because adding a message immediately would delay the transition from the topic
    // page to the chat.
    const timer = setTimeout(() => {
      atomStore.set(selectedTopicAtom, null);
      send(topic, text);
    });
    return () => clearTimeout(timer);
  }, [topic, isChatOpen]);
}
