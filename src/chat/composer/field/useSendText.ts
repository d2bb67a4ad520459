import { usePathname } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { MessageType } from '@/ai';
import { useAssets } from '@/core/balance';
import { runInBackground } from '@/core/diagnostics';
import { selectedTopicAtom, store, useAtomValue } from '@/core/state';
import { toast } from '@/platform/toast';
import type { TextMessageOptions } from '../../session/types';
import type { ChatBarProps, SendOutcome, SendOutcomeOrPromise } from '../types';
import type { ComposerText } from './useComposerText';

export const MAX_TEXT_LENGTH = 300;

type Topic = TextMessageOptions['topic'];

interface SendTextOptions extends Pick<ChatBarProps, 'handleSubmit' | 'quotedMessage'> {
  composerText: ComposerText;
  /** Called when the chat has accepted a text. Moderation may still refuse that text later. */
  onSent: (text: string, outcome: SendOutcome) => Promise<void>;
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
  // `balance` is 0 until the assets are loaded.
  const knownBalance = assets ? balance : undefined;

  /**
   * Passes the text to the chat. The chat can refuse the text immediately by returning `false`, or
   * later through a promise of `false`. It can also throw an error, or reject.
   */
  const submit = (text: string, topic?: Topic): SendOutcomeOrPromise => {
    const options: TextMessageOptions = {};
    if (quotedMessage) options.quotedMessage = quotedMessage;
    if (topic) options.topic = topic;
    return handleSubmit(text, knownBalance, MessageType.Text, options);
  };

  /**
   * Waits until the chat has accepted the text. If the chat refuses the text or throws an error,
   * puts the text back into the draft. Rejects with the error of the chat.
   */
  const finishSending = async (text: string, result: SendOutcomeOrPromise) => {
    let outcome: SendOutcome;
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
    // The text is still in the field, so there is nothing to put back.
    if (isRefusedImmediately) return;
    composerText.removeSentText(draftText);
    await finishSending(text, result);
  };

  /** Like `submit`, but rejects instead of throwing an error, so that `finishSending` handles it. */
  const submitTopic = async (topic: Topic, text: string) => submit(text, topic);

  return {
    sendDraft() {
      // Read the draft instead of the rendered text, which may be outdated if the user presses
      // twice.
      const draftText = composerText.getFinishedText();
      const { length } = draftText.trim();
      if (length === 0) {
        // There is nothing to send. Clear the spaces, so that the placeholder is visible again.
        composerText.removeSentText(draftText);
      } else if (length > MAX_TEXT_LENGTH) {
        const message = t('消息最多{{max}}个字，请删减后再发送', { max: MAX_TEXT_LENGTH });
        toast.error(message, { id: 'composer-text' });
      } else {
        runInBackground(submitDraft(draftText), { module: 'composer', operation: 'sendDraft' });
      }
    },
    sendTopic: (topic: Topic, text: string) =>
      runInBackground(finishSending(text, submitTopic(topic, text)), {
        module: 'composer',
        operation: 'sendTopic',
      }),
  };
}

/**
 * Sends the topic that the user has chosen on the topic page. Calls `sendTopic` with the topic and
 * its text when the user is back in the chat.
 */
export function useSendChosenTopic(sendTopic: (topic: Topic, text: string) => void): void {
  const topic = useAtomValue(selectedTopicAtom);
  // Groups have another path, so the topic waits until the user opens a chat with a single role.
  const isChatOpen = usePathname() === '/chat';
  const send = useEffectEvent(sendTopic);
  useEffect(() => {
    const text = typeof topic?.content === 'string' ? topic.content.trim() : '';
    if (!topic || !text || !isChatOpen) return undefined;
    // Send in a separate task, because adding a message would delay the return to the chat.
    const timer = setTimeout(() => {
      store.set(selectedTopicAtom, null);
      send(topic, text);
    });
    return () => clearTimeout(timer);
  }, [topic, isChatOpen]);
}
