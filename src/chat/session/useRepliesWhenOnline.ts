import { useCallback, useEffect } from 'react';
import type { AIGeneration, GenerateOptions } from '@/ai';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { leaveReplyJob, noteReplyJob, takeInterruptedReply } from './interruptedReplies';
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
    const messages = getCheckedMessages(chat);
    const isUnasked = takeUnaskedReply(chat.chatId, messages);
    const jobId = takeInterruptedReply(chat.chatId, messages);
    if (isUnasked || jobId) clearErrorMsg();
    await Promise.all([
      isUnasked && handleGenerate(),
      jobId && handleGenerate({ jobId, bypassConcurrentGuard: true }),
    ]);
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
  options: GenerateOptions = {},
): Promise<void> {
  const { chatId } = chat;
  const isReachable = await isConnected();
  const messages = getCheckedMessages(chat);
  let { jobId } = options;
  let isOver = false;
  if (isReachable && chat.isSameSession()) {
    // A new reply is also the answer to what waited.
    if (!jobId) takeUnaskedReply(chatId, messages);
    const onSubmitted = (id: string) => {
      jobId = id;
      noteReplyJob(chatId, messages, id);
    };
    const reply = await generate({ allMsgs: messages, ...options, onSubmitted });
    isOver = reply !== undefined || (chat.isSameSession() && (await isConnected()));
  }
  if (jobId) leaveReplyJob(chatId, jobId, isOver);
  else if (!isOver && chat.isSameSession()) noteUnaskedReply(chatId, messages);
}
