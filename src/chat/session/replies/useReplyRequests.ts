import { useEffect, useMemo } from 'react';
import {
  hasPendingRecognition,
  isAwaitingModeration,
  isMessageReadyForAi,
  type RoleReplyFunctions,
} from '@/ai';
import type { LocalMessage } from '@/model';
import { hasChatDatabaseLock, useHasChatDatabaseLock } from '@/store';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import type { ChatController } from '../ChatController';
import { runAfterModeratingTexts } from '../sending/textModeration';
import {
  isReplyPending,
  loadPendingReplies,
  recordPendingReply,
  type PendingReply,
} from './pendingReplies';
import { allowReplyRetries, getDueRepliesAndMarkAsFetching } from './replyAttempts';
import { fetchPendingReply } from './fetchPendingReply';
import { getMessagesApprovedByModeration } from './getMessagesApprovedByModeration';

const MODERATION_RETRY_INTERVAL_MS = 30_000;

interface ReplyRequestsInput {
  chat: ChatController;
  messages: LocalMessage[];
  /** Whether the messages and the role are loaded, and the device is online. */
  isReady: boolean;
  generation: ReplyGenerator;
}

type ReplyGenerator = Pick<RoleReplyFunctions, 'handleGenerate' | 'retryMessage' | 'clearErrorMsg'>;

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
  /**
   * Sends new texts to moderation, then requests all replies that the user is still waiting for.
   */
  moderateAndFetchReplies: () => Promise<void>;
}

function createReplyRequester(
  chat: ChatController,
  { handleGenerate, retryMessage, clearErrorMsg }: ReplyGenerator,
): ReplyRequester {
  /**
   * Returns the replies that the user is still waiting for, and marks them as being fetched, so
   * that each reply is returned only once. The caller must pass them to `fetchReplies`.
   */
  async function claimReplies(): Promise<PendingReply[]> {
    await loadPendingReplies();
    if (!hasChatDatabaseLock() || chat.session.aborted) return [];
    const shown = getMessagesApprovedByModeration(chat);
    // Do not fetch replies until all images and recordings are converted to text. After each
    // conversion, the app calls this function again.
    if (hasPendingRecognition(shown)) return [];
    return getDueRepliesAndMarkAsFetching(chat.chatId, shown);
  }

  async function fetchReplies(claimed: PendingReply[]): Promise<void> {
    if (claimed.length === 0) return;
    clearErrorMsg();
    await Promise.all(claimed.map((reply) => fetchPendingReply(chat, handleGenerate, reply)));
  }

  async function requestReply(): Promise<void> {
    recordPendingReply(
      chat.chatId,
      getMessagesApprovedByModeration(chat).filter(isMessageReadyForAi),
    );
    const claimed = await claimReplies();
    await fetchReplies(claimed);
  }

  return {
    requestReply,
    async replaceLastReply() {
      await loadPendingReplies();
      if (isReplyPending(chat.chatId, getMessagesApprovedByModeration(chat))) await requestReply();
      else await retryMessage();
    },
    async moderateAndFetchReplies() {
      const claimed = await runAfterModeratingTexts(chat, claimReplies);
      await fetchReplies(claimed);
    },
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
  const generator = useStableCallbacks({ handleGenerate, retryMessage, clearErrorMsg });
  const requests = useMemo(() => createReplyRequester(chat, generator), [chat, generator]);
  const { moderateAndFetchReplies } = requests;
  // Only one tab may request replies. Otherwise the user would pay once per tab.
  const canReply = useHasChatDatabaseLock() && isReady;

  // A new message may need a reply. Replies also change `messages`, but cause no endless loop: a
  // role's message needs no reply, and texts and replies in progress are skipped.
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
