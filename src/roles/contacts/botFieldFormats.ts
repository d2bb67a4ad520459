type RawBotFieldValue = string | number | null | undefined;

const MONTH_DAY_PATTERN = /^\d{2}-\d{2}$/;
const FULL_DATE_PATTERN = /^\d{4}-\d{2}-\d{2}$/;

const isEmptyValue = (value: RawBotFieldValue): value is null | undefined | '' =>
  value == null || value === '';

export const toOptionalIntString = (value: RawBotFieldValue): string | undefined =>
  isEmptyValue(value) ? undefined : String(value);

/** Returns the height with its unit, such as "170cm". */
export function toServerHeight(value: RawBotFieldValue): string | undefined {
  if (isEmptyValue(value)) return undefined;
  const text = String(value).trim();
  if (/cm$/i.test(text)) return text.replace(/\s/g, '');
  const centimetres = parseInt(text, 10);
  return Number.isNaN(centimetres) ? undefined : `${centimetres}cm`;
}

export const toClientHeight = (value: RawBotFieldValue): string | undefined =>
  isEmptyValue(value) ? undefined : /^\d+/.exec(String(value).trim())?.[0];

/** Returns the birthday as MM-DD, without a year. */
export function toServerBirthday(value?: string | null): string | undefined {
  const text = value?.trim() ?? '';
  if (MONTH_DAY_PATTERN.test(text)) return text;
  return FULL_DATE_PATTERN.test(text) ? text.slice(-5) : undefined;
}

/**
 * Returns a full date for a date picker. A birthday without a year gets the leap year 2004, so that
 * 29 February is valid.
 */
export function toBirthdayDateInput(value?: string | null, fallback = '2004-09-02'): string {
  const text = value?.trim() ?? '';
  if (MONTH_DAY_PATTERN.test(text)) return `2004-${text}`;
  return FULL_DATE_PATTERN.test(text) ? text : fallback;
}

/**
 * Negates a flag. The server stores whether something is allowed, and the app stores whether it is
 * disabled.
 */
export const invertFlag = (flag: unknown): boolean | undefined =>
  typeof flag === 'boolean' ? !flag : undefined;
