import { memoizeUntilSignOut } from '@/core/events';

/** A message of the user in a request to the AI. */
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
 * Returns the ids of the messages that moderation may have refused. Moderation checks all messages
 * of a request together, and does not say which of them it refuses. `questionId` is the id of the
 * message that the members should reply to.
 */
export const findPossiblyRefusedMessageIds = (
  messages: UserMessageInGroupRequest[],
  questionId: string | undefined,
): string[] =>
  messages
    .filter(({ id, hasLaterReply }) => {
      // Moderation has approved all messages before a reply of the members. But if the question is
      // an image or a recording, its text may be newer than that reply, and not checked yet.
      const isChecked = hasLaterReply && id !== questionId;
      return !isChecked && !getApprovedMessageIds().has(id);
    })
    .map(({ id }) => id);
