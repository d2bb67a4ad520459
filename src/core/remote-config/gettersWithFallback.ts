import { logger } from '../diagnostics';
import { getAppLanguage } from '../i18n';
import { getCrvConfig } from './getCrvConfig';
import { loadBuiltInConfig } from './loadBuiltInConfig';
import { getLocalizedField, normalizeLanguageRecord } from './localizedFields';
import type { DefaultRole, RemoteConfig, VoiceList } from './types';

/* The functions in this file return a built-in or empty value if a request fails. */

const DEFAULT_MIN_BALANCE_FOR_VOICE = 0;

/** Resolves to undefined if the value is missing or cannot be fetched. */
const tryFetchConfigValue = <K extends keyof RemoteConfig>(
  key: K,
): Promise<RemoteConfig[K] | undefined> =>
  getCrvConfig(key).catch((error: unknown) => {
    logger.warning(`Failed to fetch the configuration value "${key}":`, error);
    return undefined;
  });

/** Returns the roles (AI characters) that new users get. */
export async function getDefaultContacts(): Promise<DefaultRole[]> {
  const contacts = await tryFetchConfigValue('defaultContacts');
  if (contacts) return contacts;
  const builtIn = await loadBuiltInConfig();
  return builtIn.defaultContacts;
}

/** Returns the AI prompt for summarising a chat, in the language of the interface. */
export async function getSummaryPrompt(): Promise<string> {
  const language = getAppLanguage();
  const prompts = normalizeLanguageRecord(await tryFetchConfigValue('summaryPrompt'));
  // `summaryPrompt` is the prompt for all languages that have no prompt of their own.
  const prompt = prompts?.[language] || prompts?.summaryPrompt;
  if (prompt) return prompt;
  const builtIn = await loadBuiltInConfig();
  return builtIn.getDefaultSummaryPrompt(language);
}

/**
 * Returns the tags by which users can filter the list of topics. If the list is empty, users see
 * the topics without a filter.
 */
export const getTopicTags = async (): Promise<string[]> =>
  (await tryFetchConfigValue('topicFilterTags')) ?? [];

const localizeVoices = ({ male, female }: VoiceList): VoiceList => {
  const language = getAppLanguage();
  return {
    male: male.map((voice) => getLocalizedField(voice, language)),
    female: female.map((voice) => getLocalizedField(voice, language)),
  };
};

/** Returns the voices that roles (AI characters) can have. */
export async function getVoiceList(): Promise<VoiceList> {
  const voices = await tryFetchConfigValue('voiceList');
  try {
    if (voices) return localizeVoices(voices);
  } catch (error) {
    logger.warning('The list of voices is malformed:', error);
  }
  const builtIn = await loadBuiltInConfig();
  return localizeVoices(builtIn.voices);
}

/** Returns the balance that a voice message requires. */
export async function getMinBalanceForVoice(): Promise<number> {
  const value = await tryFetchConfigValue('minBalanceForVoice');
  return value?.minBalanceForVoice ?? DEFAULT_MIN_BALANCE_FOR_VOICE;
}

/** Returns the current campaign in all languages, or an empty object if there is none. */
export async function getIncentiveActivity(): Promise<RemoteConfig['incentiveActivity']> {
  return normalizeLanguageRecord(await tryFetchConfigValue('incentiveActivity')) ?? {};
}
