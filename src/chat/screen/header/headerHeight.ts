/** The height of the glass header in points, without the status bar above it. */
export const CHAT_HEADER_HEIGHT = 40;
