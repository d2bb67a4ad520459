import type { Contact } from '@/model';
import { formatMonthDayDisplay, getZodiacSign } from '../birthday';

/** A height without a unit is one in centimetres. */
export function formatHeight(height?: string | null): string {
  const text = height?.trim() ?? '';
  if (!text) return '';
  return /cm$/i.test(text) ? text.replace(/\s+/g, '') : `${text}cm`;
}

/** What a role is, however its author has separated it. */
export const splitIdentityTags = (identity?: string | null): string[] =>
  (identity ?? '')
    .split(/[/／、,，]+/)
    .map((tag) => tag.trim())
    .filter(Boolean);

/** Age, height, birthday and sign of a role, in words: those that it has. */
export function getProfileFacts(
  { age, height, birthday }: Pick<Partial<Contact>, 'age' | 'height' | 'birthday'>,
  language: string,
  translate: (key: string) => string,
): string[] {
  const years = age?.trim();
  const sign = getZodiacSign(birthday);
  return [
    years ? years + translate('岁') : '',
    formatHeight(height),
    formatMonthDayDisplay(birthday?.trim(), language),
    sign ? translate(sign) : '',
  ].filter(Boolean);
}
