/** The role that has written last. It stands first in the list and has the longest chat. */
export const FIRST_ROLE = 'Long talk';
export const LONG_CHAT = 'chat-0';
/** Words of the newest message there. */
export const LONG_CHAT_END = 'number 100000';
/** Opens the same messages drawn plainly. */
export const OPEN = 'Open';
/** The chat that has a thousand messages of every kind, in bubbles of a theme. */
export const MIXED_ROLE = 'Mixed talk';
export const MIXED_CHAT = 'mixed';
export const MIXED_CHAT_START = 'Mixed number 1.';
/** The page that shows the same messages as plain text, in the same kind of list. */
export const PLAIN_LIST = 'plain-list';
