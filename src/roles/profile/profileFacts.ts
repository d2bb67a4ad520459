import type { Contact } from '@/model';
import { formatMonthDayDisplay, getZodiacSign } from '../birthday';

/** Returns the height with its unit, such as "170cm". A height without a unit is in centimetres. */
export function formatHeight(height?: string | null): string {
  const text = height?.trim() ?? '';
  if (!text) return '';
  return /cm$/i.test(text) ? text.replace(/\s+/g, '') : `${text}cm`;
}

/** Splits an identity such as "poet / sailor" into tags. Authors use different separators. */
export const splitIdentityTags = (identity?: string | null): string[] =>
  (identity ?? '')
    .split(/[/／、,，]+/)
    .map((tag) => tag.trim())
    .filter(Boolean);

/**
 * Returns the formatted age, height, birthday and zodiac sign of a role. Leaves out missing facts.
 */
export function formatAgeHeightAndBirthday(
  { age, height, birthday }: Pick<Partial<Contact>, 'age' | 'height' | 'birthday'>,
  language: string,
  translate: (key: string) => string,
): string[] {
  const trimmedAge = age?.trim();
  const zodiacSign = getZodiacSign(birthday);
  return [
    trimmedAge ? trimmedAge + translate('岁') : '',
    formatHeight(height),
    formatMonthDayDisplay(birthday?.trim(), language),
    zodiacSign ? translate(zodiacSign) : '',
  ].filter(Boolean);
}
