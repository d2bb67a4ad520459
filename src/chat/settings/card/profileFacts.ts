import type { Contact } from '@/model';
import { formatMonthDayDisplay, getZodiacSign } from '@/roles/birthday';

type Translate = (key: string) => string;

function toHeight(height?: string): string {
  const text = height?.trim() ?? '';
  if (!text) return '';
  return /cm$/i.test(text) ? text.replace(/\s/g, '') : `${text}cm`;
}

/** Age, height, birthday and sign of a role, in words: those that it has. */
export function getProfileFacts(
  { age, height, birthday }: Contact,
  language: string,
  translate: Translate,
): string[] {
  const years = age?.trim();
  const sign = getZodiacSign(birthday);
  return [
    years ? years + translate('岁') : '',
    toHeight(height),
    formatMonthDayDisplay(birthday, language).trim(),
    sign ? translate(sign) : '',
  ].filter(Boolean);
}

/** What a role is, however its author has separated it. */
export const getIdentity = ({ identity }: Contact): string =>
  (identity ?? '')
    .split(/[/／、,，]+/)
    .map((piece) => piece.trim())
    .filter(Boolean)
    .join('/');
