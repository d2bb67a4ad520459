/** The role with the newest message and the longest chat. Shown first in the list of chats. */
export const FIRST_ROLE = 'Long talk';
export const LONG_CHAT = 'chat-0';
/** Part of the newest message in the longest chat. */
export const NEWEST_MESSAGE = 'number 100000';
/** Label of the button that shows the same messages as plain text. */
export const OPEN_LIST_LABEL = 'Open';
/** The role whose chat has a thousand messages of every kind, in themed bubbles. */
export const MIXED_ROLE = 'Mixed talk';
export const MIXED_CHAT = 'mixed';
export const OLDEST_MIXED_MESSAGE = 'Mixed number 1.';
/**
 * The route that shows the messages of the mixed chat as plain text, in the same list component.
 */
export const PLAIN_LIST = 'plain-list';
