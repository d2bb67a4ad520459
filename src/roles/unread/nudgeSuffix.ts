import { i18n } from '@/core/i18n';

const LANGUAGES_WITH_SPACES = new Set(['en', 'ind', 'ko']);

/**
 * Formats the text that follows "X nudged Y", such as "on the nose". Adds a space before this text
 * in languages that separate words with spaces.
 */
export const addSpaceBeforeNudgeSuffix = (suffix: string | undefined = ''): string =>
  LANGUAGES_WITH_SPACES.has(i18n.language) && /^[\p{L}\d]/u.test(suffix) ? ` ${suffix}` : suffix;
