/** Height of the glass header below the status bar. */
export const CHAT_HEADER_HEIGHT = 40;
