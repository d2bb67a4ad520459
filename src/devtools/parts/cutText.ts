/** Stored values can have several megabytes, which would be slow to render. */
const SHOWN_LENGTH = 500;

export const cutText = (text: string): string =>
  text.length > SHOWN_LENGTH ? `${text.slice(0, SHOWN_LENGTH)}…` : text;
