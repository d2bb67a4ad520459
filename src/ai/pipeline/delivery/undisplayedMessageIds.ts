/**
 * Ids of stored messages that the chat does not show yet, because it shows the messages of a reply
 * one after another. `ReplyDisplayQueue` updates this set. Lists that are read from the database must
 * leave out these messages.
 */
export const undisplayedMessageIds = new Set<string>();
