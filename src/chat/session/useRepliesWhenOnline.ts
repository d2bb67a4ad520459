import { useCallback, useEffect } from 'react';
import type { AIGeneration, GenerateOptions } from '@/ai';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import type { OpenChat } from './OpenChat';
import { isUnchecked, releaseTexts } from './textChecks';
import { noteUnaskedReply, takeUnaskedReply } from './unaskedReplies';

interface RepliesInput {
  chat: OpenChat;
  messages: LocalMessage[];
  /** The chat is loaded and there is a network. */
  isReady: boolean;
  generation: AIGeneration;
}

/**
 * Has the role answer what the chat shows. Without a network the role is asked when there is one
 * again, or when the chat is next opened with one.
 */
export function useRepliesWhenOnline({ chat, messages, isReady, generation }: RepliesInput) {
  const { handleGenerate: generate, clearErrorMsg } = generation;
  const handleGenerate = useCallback(
    (options?: GenerateOptions) => askRole(chat, generate, options),
    [chat, generate],
  );

  /** Sends the texts that wait for their check, and has the role answer whatever it has not. */
  const answerWaiting = useCallback(async () => {
    await releaseTexts(chat);
    if (!takeUnaskedReply(chat.chatId, getCheckedMessages(chat))) return;
    clearErrorMsg();
    await handleGenerate();
  }, [chat, clearErrorMsg, handleGenerate]);

  useEffect(() => {
    if (isReady) void answerWaiting();
  }, [isReady, messages, answerWaiting]);

  return { handleGenerate, answerWaiting };
}

const getCheckedMessages = (chat: OpenChat): LocalMessage[] =>
  chat.getView().messages.filter((message) => !isUnchecked(message));

async function askRole(
  chat: OpenChat,
  generate: AIGeneration['handleGenerate'],
  options?: GenerateOptions,
): Promise<void> {
  const isReachable = await isConnected();
  if (!chat.isSameSession()) return;
  const messages = getCheckedMessages(chat);
  if (isReachable) {
    // This reply is also the answer to what waited.
    takeUnaskedReply(chat.chatId, messages);
    const reply = await generate({ allMsgs: messages, ...options });
    if (reply !== undefined || (await isConnected()) || !chat.isSameSession()) return;
  }
  noteUnaskedReply(chat.chatId, messages);
}
