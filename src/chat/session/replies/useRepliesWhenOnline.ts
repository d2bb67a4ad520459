import { useCallback, useEffect } from 'react';
import { isUnchecked, type AIGeneration, type GenerateOptions, type JobState } from '@/ai';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { ownsChats, useOwnsChats } from '@/store';
import {
  noteReplyJob,
  oweReply,
  putBackReply,
  readDueReplies,
  settleReply,
  takeDueReplies,
  type DueReply,
} from './dueReplies';
import type { OpenChat } from '../OpenChat';
import { releaseTexts } from '../sending/textChecks';

/** Between two tries to have a text checked. */
const PAUSE = 30_000;

interface RepliesInput {
  chat: OpenChat;
  messages: LocalMessage[];
  /** The chat is loaded and there is a network. */
  isReady: boolean;
  generation: AIGeneration;
}

/**
 * Has the role answer what the chat shows. What comes to nothing without a network, or because the
 * app is closed in the middle, is taken up again when there is one, or when the chat is next open.
 */
export function useRepliesWhenOnline({ chat, messages, isReady, generation }: RepliesInput) {
  const { handleGenerate: generate, clearErrorMsg } = generation;
  // The tab that has the chats answers in them; a second one would do it all again.
  const canWork = useOwnsChats() && isReady;

  const answerDue = useCallback(
    async (options?: GenerateOptions) => {
      await readDueReplies();
      if (!ownsChats()) return;
      const due = takeDueReplies(chat.chatId, getCheckedMessages(chat));
      if (due.length > 0) clearErrorMsg();
      await Promise.all(due.map((reply) => answer(chat, generate, reply, options)));
    },
    [chat, generate, clearErrorMsg],
  );

  const handleGenerate = useCallback(
    (options?: GenerateOptions) => {
      oweReply(chat.chatId, getCheckedMessages(chat));
      return answerDue(options);
    },
    [chat, answerDue],
  );

  /** Sends the texts that wait for their check, and has the role answer whatever it has not. */
  const answerWaiting = useCallback(async () => {
    await releaseTexts(chat);
    await answerDue();
  }, [chat, answerDue]);

  useEffect(() => {
    if (canWork) void answerWaiting();
  }, [canWork, messages, answerWaiting]);

  const isHeldUp = canWork && messages.some(isUnchecked);
  useEffect(() => {
    if (!isHeldUp) return undefined;
    const timer = setInterval(() => void answerWaiting(), PAUSE);
    return () => clearInterval(timer);
  }, [isHeldUp, answerWaiting]);

  return { handleGenerate, answerWaiting };
}

const getCheckedMessages = (chat: OpenChat): LocalMessage[] =>
  chat.getView().messages.filter((message) => !isUnchecked(message));

async function answer(
  chat: OpenChat,
  generate: AIGeneration['handleGenerate'],
  { id, jobId }: DueReply,
  options?: GenerateOptions,
): Promise<void> {
  const { chatId } = chat;
  const job: { state?: JobState } = {};
  let isOver = false;
  if ((await isConnected()) && chat.isSameSession()) {
    const reply = await generate({
      allMsgs: getCheckedMessages(chat),
      ...options,
      ...(jobId && { jobId, bypassConcurrentGuard: true }),
      onJob(state, submittedId) {
        job.state = state;
        if (state === 'submitted') noteReplyJob(chatId, id, submittedId);
      },
      onStored: () => settleReply(chatId, id),
    });
    // A job that still runs is waited for again, and what was never asked for failed for good.
    const hasFailed = async () => (job.state ? job.state === 'ended' : isConnected());
    isOver = reply !== undefined || (chat.isSameSession() && (await hasFailed()));
  }
  if (isOver) settleReply(chatId, id);
  else putBackReply(id);
}
