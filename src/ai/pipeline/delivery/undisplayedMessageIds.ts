/**
 * Ids of stored messages that have not appeared yet, since the messages of a reply appear one after
 * another. `ChatReplies` updates this set. Lists that are read from the database must leave these
 * messages out.
 */
export const undisplayedMessageIds = new Set<string>();
