import { useCallback, useEffect } from 'react';
import {
  hasPendingRecognition,
  isUnchecked,
  isUnderstood,
  type AIGeneration,
  type GenerateOptions,
} from '@/ai';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { ownsChats, useOwnsChats } from '@/store';
import {
  claimUnansweredReplies,
  clearFailures,
  isReplyPending,
  oweReply,
  readDueReplies,
  recordRedPacket,
  recordReplyJob,
  releaseReply,
  settleReply,
  type DueReply,
} from './dueReplies';
import type { OpenChat } from '../OpenChat';
import { getCheckedMessages } from './getCheckedMessages';
import { decideRetry, type RetryDecision } from './decideRetry';
import { drawRedPacket } from './redPacketActivities';
import { releaseTexts } from '../sending/textChecks';

const RETRY_INTERVAL_MS = 30_000;

interface RepliesInput {
  chat: OpenChat;
  messages: LocalMessage[];
  /** Whether the chat is loaded and there is a network. */
  isReady: boolean;
  generation: AIGeneration;
}

/**
 * Has the role reply to what the chat shows. A reply is owed from the moment it is asked for until it
 * is stored. If it fails offline, or the app is closed meanwhile, it is asked for again when the
 * network returns or the chat is next opened.
 */
export function useRepliesWhenOnline({ chat, messages, isReady, generation }: RepliesInput) {
  const { handleGenerate: generate, retryMessage: generateAnew, clearErrorMsg } = generation;
  // Only the tab that has the chats replies in them. A second tab would do it all again.
  const canWork = useOwnsChats() && isReady;

  /** Asks for all owed replies that nobody is fetching. The options are for the newest one. */
  const fetchDueReplies = useCallback(
    async (options?: GenerateOptions) => {
      await readDueReplies();
      if (!ownsChats()) return;
      const shown = getCheckedMessages(chat);
      // The list changes as soon as the image or the recording is understood, or has failed.
      if (hasPendingRecognition(shown)) return;
      const due = await claimUnansweredReplies(chat.chatId, shown);
      if (due.length === 0) return;
      clearErrorMsg();
      const newest = due.at(-1);
      await Promise.all(
        due.map((reply) => fetchReply(chat, generate, reply, reply === newest ? options : {})),
      );
    },
    [chat, generate, clearErrorMsg],
  );

  const handleGenerate = useCallback(
    (options?: GenerateOptions) => {
      oweReply(chat.chatId, getCheckedMessages(chat).filter(isUnderstood));
      return fetchDueReplies(options);
    },
    [chat, fetchDueReplies],
  );

  /** Replaces the last reply. If that has not come yet, asks for it again instead. */
  const retryMessage = useCallback(async () => {
    await readDueReplies();
    if (isReplyPending(chat.chatId, getCheckedMessages(chat))) await handleGenerate();
    else await generateAnew();
  }, [chat, handleGenerate, generateAnew]);

  /** Sends the texts that wait for their check, then asks for all owed replies. */
  const answerWaiting = useCallback(async () => {
    await releaseTexts(chat);
    await fetchDueReplies();
  }, [chat, fetchDueReplies]);

  // Runs when the chat is opened, when the network returns, and whenever the list changes.
  useEffect(() => {
    if (canWork) void answerWaiting();
  }, [canWork, messages, answerWaiting]);

  useEffect(() => {
    return () => clearFailures(chat.chatId);
  }, [chat]);

  const hasUncheckedTexts = canWork && messages.some(isUnchecked);
  useEffect(() => {
    if (!hasUncheckedTexts) return undefined;
    const timer = setInterval(() => void answerWaiting(), RETRY_INTERVAL_MS);
    return () => clearInterval(timer);
  }, [hasUncheckedTexts, answerWaiting]);

  return { handleGenerate, retryMessage, answerWaiting };
}

/**
 * Makes one attempt to get an owed reply. What a later attempt needs in order not to pay again is
 * stored as soon as it is known, since the app may be closed at any moment.
 */
async function fetchReply(
  chat: OpenChat,
  generate: AIGeneration['handleGenerate'],
  due: DueReply,
  options: GenerateOptions = {},
): Promise<void> {
  const { chatId } = chat;
  // If the attempt cannot start, or throws an error, the reply stays owed.
  let decision: RetryDecision = 'retryByApp';
  try {
    const isOnline = await isConnected();
    if (!isOnline || chat.session.aborted) return;

    const allMsgs = getCheckedMessages(chat);
    const question = allMsgs.find(({ id }) => id === due.messageId);
    const redPacketActivityId = drawOnce(chatId, due, question);
    // A job that has begun is waited for, also while the role writes another reply.
    const begun = due.jobId ? { jobId: due.jobId, bypassConcurrentGuard: true } : {};
    const outcome = await generate({
      allMsgs,
      questionId: due.messageId,
      redPacketActivityId,
      ...options,
      ...begun,
      idempotencyKey: due.id,
      isRetriedWhenOnline: true,
      onJob(state, jobId) {
        if (state !== 'ended') recordReplyJob(chatId, due.id, jobId);
      },
      onStored: () => settleReply(chatId, due.id),
    });

    const isStillOnline = await isConnected();
    decision = decideRetry(outcome, {
      isHandedOver: chat.session.aborted || !ownsChats(),
      isOffline: !isStillOnline,
      wasOrdered: due.isOrdered,
      isChatOpen: chat.isOnScreen(),
    });
  } finally {
    releaseReply(chatId, due.id, decision);
  }
}

/** Draws a red packet for an owed reply, only once for all attempts. Returns its campaign. */
function drawOnce(chatId: string, due: DueReply, question?: LocalMessage): string | undefined {
  if (due.jobId || due.redPacketActivityId) return due.redPacketActivityId;
  const drawn = drawRedPacket(question);
  if (drawn) recordRedPacket(chatId, due.id, drawn);
  return drawn;
}
