import { memoizeUntilSignOut } from '@/core/events';

/**
 * Whether the app may request a pending reply:
 * - "due": yes.
 * - "fetching": no, because an attempt to get the reply is in progress.
 * - "failed": not until the user presses "Try again" or leaves the chat.
 */
export type ReplyState = 'due' | 'fetching' | 'failed';

/**
 * The states by reply id. Not stored on the device: after a restart or another sign-in, all pending
 * replies are "due".
 */
const getReplyStates = memoizeUntilSignOut(() => new Map<string, ReplyState>());

export const getReplyState = (replyId: string): ReplyState =>
  getReplyStates().get(replyId) ?? 'due';

export function setReplyState(replyId: string, state: ReplyState): void {
  getReplyStates().set(replyId, state);
}

export function allowReplyRetry(replyId: string): void {
  if (getReplyState(replyId) === 'failed') setReplyState(replyId, 'due');
}
