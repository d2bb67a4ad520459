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
import { ownsChats, useChatsOwnership } from '@/store';
import {
  allowRetries,
  claimUnansweredReplies,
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
import { getModeratedMessages } from './getModeratedMessages';
import { decideRetry, type RetryDecision } from './decideRetry';
import { drawRedPacketActivityId } from './redPacketActivities';
import { moderateTexts } from '../sending/textModeration';

const RETRY_INTERVAL_MS = 30_000;

interface RepliesInput {
  chat: OpenChat;
  messages: LocalMessage[];
  /** Whether the messages and the role are loaded, and the device is online. */
  isReady: boolean;
  generation: AIGeneration;
}

/**
 * Requests the role's replies in an open chat. Each reply goes through these steps:
 * 1. When a message of the user needs a reply, `oweReply` records that.
 * 2. As soon as there is a network, `fetchDueReplies` claims the owed replies, and `fetchReply`
 *    makes one attempt to get each of them.
 * 3. When the reply is stored, `settleReply` deletes the record. If the attempt fails,
 *    `decideRetry` decides whether the app or the user requests the reply again. The app does so
 *    when the network returns, the list changes or the chat is next opened.
 */
export function useRepliesWhenOnline({ chat, messages, isReady, generation }: RepliesInput) {
  const { handleGenerate: generate, retryMessage: replaceLastReply, clearErrorMsg } = generation;
  // Only one tab may request replies. Otherwise the user would pay once per tab.
  const canReply = useChatsOwnership() && isReady;

  /**
   * Fetches all owed replies that are not being fetched yet. `options` apply only to the newest of
   * these replies.
   */
  const fetchDueReplies = useCallback(
    async (options?: GenerateOptions) => {
      await readDueReplies();
      if (!ownsChats()) return;
      const shown = getModeratedMessages(chat);
      // Wait until all images and recordings are converted to text. Each conversion changes the
      // list, which calls this function again.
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
      oweReply(chat.chatId, getModeratedMessages(chat).filter(isReadableByRole));
      return fetchDueReplies(options);
    },
    [chat, fetchDueReplies],
  );

  /**
   * Requests a new reply that replaces the role's last reply. If the last reply has not arrived
   * yet, requests that reply again.
   */
  const retryMessage = useCallback(async () => {
    await readDueReplies();
    if (isReplyPending(chat.chatId, getModeratedMessages(chat))) await handleGenerate();
    else await replaceLastReply();
  }, [chat, handleGenerate, replaceLastReply]);

  /** Sends new texts to moderation, then fetches all owed replies. */
  const requestReplies = useCallback(async () => {
    await moderateTexts(chat);
    await fetchDueReplies();
  }, [chat, fetchDueReplies]);

  // `messages` is a dependency because each change of the list can make a reply due.
  useEffect(() => {
    if (canReply) void requestReplies();
  }, [canReply, messages, requestReplies]);

  // "Try again" disappears when the user leaves the chat, so allow the app to request failed
  // replies again when the chat is next opened.
  useEffect(() => {
    return () => allowRetries(chat.chatId);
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
 * Makes one attempt to get an owed reply. The app may close at any moment, so the order's id and
 * job are stored as soon as they are known. With them, a later attempt does not pay again.
 */
async function fetchReply(
  chat: OpenChat,
  generate: AIGeneration['handleGenerate'],
  due: DueReply,
  options: GenerateOptions = {},
): Promise<void> {
  const { chatId } = chat;
  // The default decision, which is used if the attempt cannot start or throws an error.
  let decision: RetryDecision = 'retryByApp';
  try {
    const isOnline = await isConnected();
    if (!isOnline || chat.session.aborted) return;

    const allMsgs = getModeratedMessages(chat);
    const question = allMsgs.find(({ id }) => id === due.messageId);
    const redPacketActivityId = drawRedPacketActivityIdOnce(chatId, due, question);
    // If the reply may already be paid for, fetch it even while another reply is in progress.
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
 * Decides at random whether the reply includes a red packet, and stores the result for later
 * attempts. Returns the campaign's id, if any.
 */
function drawRedPacketActivityIdOnce(
  chatId: string,
  due: DueReply,
  question?: LocalMessage,
): string | undefined {
  if (due.jobId || due.redPacketActivityId) return due.redPacketActivityId;
  const drawn = drawRedPacketActivityId(question);
  if (drawn) recordRedPacket(chatId, due.id, drawn);
  return drawn;
}
