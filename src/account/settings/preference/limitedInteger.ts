const MAX_PREFERENCE_FIELD_VALUE = 2000;

/**
 * Parses a number that the user has typed. Returns at most 2000, or 0 if the text contains no
 * digits.
 */
export const parseLimitedPositiveInteger = (text: string): number =>
  Math.min(Number(text.replace(/\D/g, '')), MAX_PREFERENCE_FIELD_VALUE);

export const formatLimitedPositiveInteger = (value?: number): string =>
  value === undefined || value < 1
    ? ''
    : String(Math.min(Math.round(value), MAX_PREFERENCE_FIELD_VALUE));
