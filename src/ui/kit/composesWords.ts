import { getLocales } from 'expo-localization';
import { i18n } from '@/core/i18n';

const COMPOSED = /^(zh|yue|ja|ko)\b/;

/**
 * Whether words may be made of other letters here, by an input method. A phone does not tell which
 * keyboard it shows, but whoever uses such a one mostly has its language too.
 */
export const composesWords = (): boolean =>
  [i18n.language, ...getLocales().map(({ languageTag }) => languageTag)].some((tag) =>
    COMPOSED.test(tag),
  );
