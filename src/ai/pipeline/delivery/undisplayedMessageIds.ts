/**
 * Ids of stored messages that the chat does not show yet, because the role still seems to be
 * typing. Lists that are read from the database must leave out these messages.
 */
export const undisplayedMessageIds = new Set<string>();
