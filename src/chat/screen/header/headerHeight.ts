/** The height of the glass header, without the status bar above it. */
export const CHAT_HEADER_HEIGHT = 40;
