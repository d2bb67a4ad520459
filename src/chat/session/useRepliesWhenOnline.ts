import { useCallback, useEffect } from 'react';
import type { AIGeneration, GenerateOptions } from '@/ai';
import { isConnected } from '@/platform/network';
import type { OpenChat } from './OpenChat';
import { noteUnaskedReply, takeUnaskedReply } from './unaskedReplies';

/**
 * Has the role answer what the chat shows. Without a network the role is asked when there is one
 * again, or when the chat is next opened with one.
 */
export function useRepliesWhenOnline(
  chat: OpenChat,
  isReady: boolean,
  { handleGenerate: generate, clearErrorMsg }: AIGeneration,
): (options?: GenerateOptions) => Promise<void> {
  const handleGenerate = useCallback(
    (options?: GenerateOptions) => askRole(chat, generate, options),
    [chat, generate],
  );

  useEffect(() => {
    if (!isReady || !takeUnaskedReply(chat.chatId, chat.getView().messages)) return;
    clearErrorMsg();
    void handleGenerate();
  }, [chat, isReady, clearErrorMsg, handleGenerate]);

  return handleGenerate;
}

async function askRole(
  chat: OpenChat,
  generate: AIGeneration['handleGenerate'],
  options?: GenerateOptions,
): Promise<void> {
  const isReachable = await isConnected();
  if (!chat.isSameSession()) return;
  const { messages } = chat.getView();
  if (isReachable) {
    // This reply is also the answer to what waited.
    takeUnaskedReply(chat.chatId, messages);
    const reply = await generate({ allMsgs: messages, ...options });
    if (reply !== undefined || (await isConnected()) || !chat.isSameSession()) return;
  }
  noteUnaskedReply(chat.chatId, messages);
}
