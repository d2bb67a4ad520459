import { memoizeUntilSignOut } from '@/core/events';

export interface UserMessageInGroupRequest {
  id: string;
  /** Whether a member has written something after this message. */
  hasLaterReply: boolean;
}

/**
 * Ids of the user's messages that moderation has approved. All screens share the ids, because
 * another screen of the same group may request the next reply.
 */
const getApprovedMessageIds = memoizeUntilSignOut(() => new Set<string>());

/** Call this when the AI has written a reply, because it only replies to approved messages. */
export const markMessagesAsApproved = (messages: UserMessageInGroupRequest[]): void =>
  messages.forEach(({ id }) => getApprovedMessageIds().add(id));

/**
 * Returns the ids of all messages that moderation has not approved earlier, because moderation does
 * not say which messages it refuses. `questionId` belongs to the message that needs a reply.
 */
export const findPossiblyRefusedMessageIds = (
  messages: UserMessageInGroupRequest[],
  questionId: string | undefined,
): string[] =>
  messages
    .filter(({ id, hasLaterReply }) => {
      // Moderation has approved all messages that have a later reply. The message `questionId` may
      // be an exception, for example a recording that was converted to text after that reply.
      const isChecked = hasLaterReply && id !== questionId;
      return !isChecked && !getApprovedMessageIds().has(id);
    })
    .map(({ id }) => id);
