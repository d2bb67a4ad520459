import { i18n } from '@/core/i18n';

const PARTS_WORDS = new Set(['en', 'ind', 'ko']);

/** Adds a space before the text after a nudge, in languages that separate words. */
export const formatTapSuffix = (suffix: string | undefined = ''): string =>
  PARTS_WORDS.has(i18n.language) && /^[\p{L}\d]/u.test(suffix) ? ` ${suffix}` : suffix;
