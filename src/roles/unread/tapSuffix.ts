import { i18n } from '@/core/i18n';

const PARTS_WORDS = new Set(['en', 'ind', 'ko']);

/** The words after a tap. The sentence ends in a word, which languages with blanks part from them. */
export const formatTapSuffix = (suffix: string | undefined = ''): string =>
  PARTS_WORDS.has(i18n.language) && /^[\p{L}\d]/u.test(suffix) ? ` ${suffix}` : suffix;
