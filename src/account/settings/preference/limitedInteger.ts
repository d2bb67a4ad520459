const MOST = 2000;

/** The number that a text's digits form; 0 without any. */
export const parseLimitedPositiveInteger = (text: string): number =>
  Math.min(Number(text.replace(/\D/g, '')), MOST);

/** The number as a field shows it; empty below 1. */
export const formatLimitedPositiveInteger = (value?: number): string =>
  value === undefined || value < 1 ? '' : String(Math.min(Math.round(value), MOST));
