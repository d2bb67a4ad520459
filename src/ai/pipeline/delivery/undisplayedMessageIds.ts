/**
 * Ids of messages that are stored but not displayed yet, since the messages of a reply appear one
 * after another. Lists that are read from the database leave them out.
 */
export const undisplayedMessageIds = new Set<string>();
