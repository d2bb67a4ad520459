import { useCallback, useEffect } from 'react';
import {
  hasPendingRecognition,
  isAwaitingModeration,
  isReadableByRole,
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
import { moderateTexts } from '../sending/textModeration';

const RETRY_INTERVAL_MS = 30_000;

interface RepliesInput {
  chat: OpenChat;
  messages: LocalMessage[];
  /** Whether the chat is loaded and there is a network. */
  isReady: boolean;
  generation: AIGeneration;
}

/**
 * Has the role of an open chat reply. Each reply goes through these steps:
 * 1. When a message of the user needs a reply, `oweReply` records that.
 * 2. As soon as there is a network, `fetchDueReplies` claims the owed replies, and `fetchReply`
 *    makes one attempt to get each of them.
 * 3. When the reply is stored, `settleReply` deletes the record. If the attempt fails,
 *    `decideRetry` decides who asks again: the app, the user or nobody. The app does so when the
 *    network returns, the list changes or the chat is next opened.
 */
export function useRepliesWhenOnline({ chat, messages, isReady, generation }: RepliesInput) {
  const { handleGenerate: generate, retryMessage: replaceLastReply, clearErrorMsg } = generation;
  // If several tabs replied, the user would pay for each reply.
  const canReply = useOwnsChats() && isReady;

  /** Asks for all owed replies that nobody is fetching. The options are for the newest one. */
  const fetchDueReplies = useCallback(
    async (options?: GenerateOptions) => {
      await readDueReplies();
      if (!ownsChats()) return;
      const shown = getCheckedMessages(chat);
      // The list changes when the recognition ends, and this function runs again.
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
      oweReply(chat.chatId, getCheckedMessages(chat).filter(isReadableByRole));
      return fetchDueReplies(options);
    },
    [chat, fetchDueReplies],
  );

  /**
   * Replaces the last reply by a new one. If the reply has not arrived yet, asks for it again
   * instead.
   */
  const retryMessage = useCallback(async () => {
    await readDueReplies();
    if (isReplyPending(chat.chatId, getCheckedMessages(chat))) await handleGenerate();
    else await replaceLastReply();
  }, [chat, handleGenerate, replaceLastReply]);

  /** Sends the texts that wait for moderation, then asks for all owed replies. */
  const requestReplies = useCallback(async () => {
    await moderateTexts(chat);
    await fetchDueReplies();
  }, [chat, fetchDueReplies]);

  // The list of messages is a dependency because each change can make a reply possible.
  useEffect(() => {
    if (canReply) void requestReplies();
  }, [canReply, messages, requestReplies]);

  // When the user leaves, "Try again" disappears, so the app asks again when the chat is next
  // opened.
  useEffect(() => {
    return () => clearFailures(chat.chatId);
  }, [chat]);

  const hasUncheckedTexts = canReply && messages.some(isAwaitingModeration);
  useEffect(() => {
    if (!hasUncheckedTexts) return undefined;
    const timer = setInterval(() => void requestReplies(), RETRY_INTERVAL_MS);
    return () => clearInterval(timer);
  }, [hasUncheckedTexts, requestReplies]);

  return { handleGenerate, retryMessage, requestReplies };
}

/**
 * Makes one attempt to get an owed reply. The app may be closed at any moment, so everything that a
 * later attempt needs in order not to pay again is stored as soon as it is known.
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
    const redPacketActivityId = drawRedPacketOnce(chatId, due, question);
    // A reply that may be paid for must not give way to another reply in progress.
    const mayBePaid = due.isOrdered || due.jobId !== undefined;
    const outcome = await generate({
      allMsgs,
      questionId: due.messageId,
      redPacketActivityId,
      ...options,
      bypassConcurrentGuard: mayBePaid || options.bypassConcurrentGuard,
      jobId: due.jobId ?? options.jobId,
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

/**
 * Decides whether the reply includes a red packet, only once for all attempts. Returns its
 * campaign, if so.
 */
function drawRedPacketOnce(
  chatId: string,
  due: DueReply,
  question?: LocalMessage,
): string | undefined {
  if (due.jobId || due.redPacketActivityId) return due.redPacketActivityId;
  const drawn = drawRedPacket(question);
  if (drawn) recordRedPacket(chatId, due.id, drawn);
  return drawn;
}
