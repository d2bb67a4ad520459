/** Stored values can have several megabytes, which would be slow to render. */
const MAX_LENGTH = 500;

export const truncateText = (text: string): string =>
  text.length > MAX_LENGTH ? `${text.slice(0, MAX_LENGTH)}…` : text;
