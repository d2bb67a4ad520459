/** Of the glass header's row, below the status bar. */
export const CHAT_HEADER_HEIGHT = 40;
