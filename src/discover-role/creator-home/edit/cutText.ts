const HALF_AN_EMOJI = /[\uD800-\uDBFF]$/;

/** A text as long as its field takes it, in UTF-16 code units. */
export const cutText = (text: string, maxLength: number): string =>
  text.slice(0, maxLength).replace(HALF_AN_EMOJI, '');
