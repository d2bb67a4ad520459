const MAX_VALUE = 2000;

/** Parses the digits of a text, up to 2000. Returns 0 if there are none. */
export const parseLimitedPositiveInteger = (text: string): number =>
  Math.min(Number(text.replace(/\D/g, '')), MAX_VALUE);

/** Formats a number for a text field. Returns an empty text for numbers below 1. */
export const formatLimitedPositiveInteger = (value?: number): string =>
  value === undefined || value < 1 ? '' : String(Math.min(Math.round(value), MAX_VALUE));
