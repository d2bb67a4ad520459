/**
 * Name of the role with the longest chat and the newest message, which is therefore first in the
 * list of chats.
 */
export const LONG_CHAT_ROLE_NAME = 'Long talk';
export const LONG_CHAT_ID = 'chat-0';
/** Part of the newest message in the longest chat. */
export const NEWEST_MESSAGE_TEXT = 'number 100000';
/**
 * Label of the button that opens the newest messages of the longest chat in a simple list, for
 * comparison with the app.
 */
export const OPEN_LIST_LABEL = 'Open';
/** Name of the role whose chat has a thousand messages of every kind, in themed message bubbles. */
export const MIXED_CHAT_ROLE_NAME = 'Mixed talk';
export const MIXED_CHAT_ID = 'mixed';
export const OLDEST_MIXED_MESSAGE_TEXT = 'Mixed number 1.';
/**
 * The route that shows the messages of the chat `MIXED_CHAT_ID` as plain text, in the same list
 * component as the app.
 */
export const PLAIN_LIST_ROUTE = 'plain-list';
