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
 * Returns the ids of the messages because of which moderation may have refused a request. Moderation
 * checks all messages of a request together, but does not say which of them it refuses.
 * `questionId` is the id of the message that the members should reply to.
 */
export const findPossiblyRefusedMessageIds = (
  messages: UserMessageInGroupRequest[],
  questionId: string | undefined,
): string[] =>
  messages
    .filter(({ id, hasLaterReply }) => {
      // If a member has written something after a message, moderation has approved the message. The
      // question is an exception: an image may have been described only after that reply, so
      // moderation has not checked the description yet.
      const isChecked = hasLaterReply && id !== questionId;
      return !isChecked && !getApprovedMessageIds().has(id);
    })
    .map(({ id }) => id);
