/** The role that has written last. It stands first in the list and has the longest chat. */
export const FIRST_ROLE = 'Long talk';
export const LONG_CHAT = 'chat-0';
/** Words of the newest message there. */
export const LONG_CHAT_END = 'number 100000';
/** Opens the same messages as plain text. */
export const OPEN = 'Open';
