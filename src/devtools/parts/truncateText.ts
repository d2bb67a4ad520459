/**
 * The max length of the displayed text. Stored values can be several megabytes long, which would be
 * slow to render.
 */
const MAX_TEXT_LENGTH = 500;

export const truncateText = (text: string): string =>
  text.length > MAX_TEXT_LENGTH ? `${text.slice(0, MAX_TEXT_LENGTH)}…` : text;
