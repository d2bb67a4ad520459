/** Stored values run to megabytes, and nobody reads so far. */
const SHOWN_LENGTH = 500;

export const cutText = (text: string): string =>
  text.length > SHOWN_LENGTH ? `${text.slice(0, SHOWN_LENGTH)}…` : text;
