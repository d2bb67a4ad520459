import {
  BILL_TITLE_GROUP_GENERATE_BRIEF,
  BILL_TITLE_GROUP_SEND_MESSAGE,
  BILL_TITLE_SOLO_RECALL,
  BILL_TITLE_SOLO_SEND,
  translateBillTitle,
} from '@/ai';
import { i18n } from '@/core/i18n';

/**
 * The titles of bills for AI jobs, as translation keys. The keys must be in `firstPage.json`: the
 * app compares the titles in several languages, and this is the only file that browsers load in all
 * languages.
 */
export const AI_USAGE_PAYMENT_TITLES = [
  BILL_TITLE_SOLO_SEND,
  BILL_TITLE_SOLO_RECALL,
  BILL_TITLE_GROUP_SEND_MESSAGE,
  BILL_TITLE_GROUP_GENERATE_BRIEF,
];

/**
 * The languages in which the server writes the titles of bills, no matter which language the user
 * has chosen.
 */
const BILL_TITLE_LANGUAGES = ['en', 'zh-TW'];

const findBillTitleTranslationKey = (title: string): string | undefined =>
  AI_USAGE_PAYMENT_TITLES.find((job) =>
    BILL_TITLE_LANGUAGES.some((language) => i18n.getFixedT(language)(job) === title),
  );

/**
 * Translates the title of a bill (an entry in the history of the user's balance) into the user's
 * language.
 */
export const getLocalizedBillTitle = (
  title: string,
  t: Parameters<typeof translateBillTitle>[1],
): string => translateBillTitle(findBillTitleTranslationKey(title) ?? title, t);
