import { useEffect, useMemo } from 'react';
import {
  hasPendingRecognition,
  isAwaitingModeration,
  isMessageReadyForAi,
  type RoleReplyFunctions,
} from '@/ai';
import { runInBackground } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { hasChatDatabaseLock, useHasChatDatabaseLock } from '@/store';
import type { ChatController } from '../ChatController';
import { runAfterModeratingTexts } from '../sending/textModeration';
import { fetchPendingReply } from './fetchPendingReply';
import { getMessagesApprovedByModeration } from './getMessagesApprovedByModeration';
import {
  isPossiblyPaid,
  isReplyPending,
  loadPendingReplies,
  recordPendingReply,
} from './pendingReplies';
import { allowReplyRetries, chooseRepliesToRequest, getDueReplies } from './replyAttempts';

const MODERATION_RETRY_INTERVAL_MS = 30_000;

interface ReplyRequestsInput {
  chat: ChatController;
  messages: LocalMessage[];
  /** Whether the messages and the role are loaded, and the device is online. */
  isReady: boolean;
  /** The functions of `useAIGeneration`, which stay the same between renders. */
  generation: ReplyGenerator;
}

type ReplyGenerator = Pick<RoleReplyFunctions, 'handleGenerate' | 'retryMessage' | 'clearErrorMsg'>;

/** Functions that request the role's replies. They do not wait for pending replies to arrive. */
export interface ReplyRequester {
  /**
   * Requests a reply to the user's newest message. Offline, the reply is requested when the network
   * returns.
   */
  requestReply: () => Promise<void>;
  /**
   * Requests a new reply that replaces the role's last reply. If the last reply has not arrived
   * yet, requests that reply again.
   */
  replaceLastReply: () => Promise<void>;
  /** Call this when the user presses "Try again" after a failed reply. */
  tryAgain: () => Promise<void>;
  /**
   * Sends new texts to moderation, then requests all replies that the user is still waiting for.
   * Never rejects.
   */
  moderateAndFetchReplies: () => Promise<void>;
}

function createReplyRequester(
  chat: ChatController,
  { handleGenerate, retryMessage, clearErrorMsg }: ReplyGenerator,
): ReplyRequester {
  const { chatId, session } = chat;

  /** Requests all pending replies, except those that are already being fetched. */
  async function fetchPendingReplies(): Promise<void> {
    await loadPendingReplies(chatId);
    if (!hasChatDatabaseLock() || session.aborted) return;
    const messages = getMessagesApprovedByModeration(chat);
    // Do not fetch replies until all images and recordings are converted to text. After each
    // conversion, the app calls this function again.
    if (hasPendingRecognition(messages)) return;
    for (const reply of chooseRepliesToRequest(chatId, messages)) {
      clearErrorMsg();
      const context = { module: 'replies', operation: 'fetchPendingReply', chatId };
      runInBackground(fetchPendingReply(chat, handleGenerate, reply), context);
    }
  }

  async function requestReply(): Promise<void> {
    recordPendingReply(chatId, getMessagesApprovedByModeration(chat).filter(isMessageReadyForAi));
    await fetchPendingReplies();
  }

  return {
    requestReply,
    async replaceLastReply() {
      await loadPendingReplies(chatId);
      if (isReplyPending(chatId, getMessagesApprovedByModeration(chat))) await requestReply();
      else await retryMessage();
    },
    async tryAgain() {
      const messages = getMessagesApprovedByModeration(chat);
      const isNewestAnswered = messages.at(-1)?.role === 'assistant';
      if (isNewestAnswered) allowReplyRetries(chatId);
      const isPaidReplyDue = getDueReplies(chatId, messages).some(isPossiblyPaid);
      // If the reply to an older message has failed, but may be paid for, only fetch that reply.
      // Otherwise, the user would also pay for a second reply to the newest message.
      await (isNewestAnswered && isPaidReplyDue ? fetchPendingReplies() : requestReply());
    },
    moderateAndFetchReplies: () => runAfterModeratingTexts(chat, fetchPendingReplies),
  };
}

/**
 * Requests the role's replies in an open chat, and sends new texts to moderation.
 *
 * `recordPendingReply` gives each reply an idempotency key, so that the user pays only once, even
 * if the reply is requested several times. After a failed attempt, `decideReplyRetry` decides
 * whether the app or the user may request the reply again.
 */
export function useReplyRequests({
  chat,
  messages,
  isReady,
  generation: { handleGenerate, retryMessage, clearErrorMsg },
}: ReplyRequestsInput): ReplyRequester {
  const requests = useMemo(
    () => createReplyRequester(chat, { handleGenerate, retryMessage, clearErrorMsg }),
    [chat, handleGenerate, retryMessage, clearErrorMsg],
  );
  const { moderateAndFetchReplies } = requests;
  // Only one tab may request replies. Otherwise the user would pay once per tab.
  const canReply = useHasChatDatabaseLock() && isReady;

  // Each new message may need a reply. All other changes of `messages` have no effect: the app
  // requests only pending replies, and each of them only once at a time.
  useEffect(() => {
    if (canReply) void moderateAndFetchReplies();
  }, [canReply, messages, moderateAndFetchReplies]);

  // The "Try again" button disappears when the user leaves the chat. So let the app request failed
  // replies by itself when the chat is opened again.
  useEffect(() => {
    return () => allowReplyRetries(chat.chatId);
  }, [chat]);

  const hasUnmoderatedTexts = canReply && messages.some(isAwaitingModeration);
  useModerationRetry(hasUnmoderatedTexts, moderateAndFetchReplies);

  return requests;
}

/**
 * Calls `retry` regularly until all texts of the chat are moderated, because a moderation request
 * may have failed.
 */
function useModerationRetry(hasUnmoderatedTexts: boolean, retry: () => Promise<void>): void {
  useEffect(() => {
    if (!hasUnmoderatedTexts) return undefined;
    const timer = setInterval(() => void retry(), MODERATION_RETRY_INTERVAL_MS);
    return () => clearInterval(timer);
  }, [hasUnmoderatedTexts, retry]);
}
