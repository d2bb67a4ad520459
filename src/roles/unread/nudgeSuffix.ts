import { i18n } from '@/core/i18n';

const LANGUAGES_WITH_SPACES = new Set(['en', 'ind', 'ko']);

/** Adds a space before the text after a nudge, in languages that separate words. */
export const formatNudgeSuffix = (suffix: string | undefined = ''): string =>
  LANGUAGES_WITH_SPACES.has(i18n.language) && /^[\p{L}\d]/u.test(suffix) ? ` ${suffix}` : suffix;
