import { logger } from '../diagnostics';
import { getDefaultLanguageCode } from '../i18n';
import { getCrvConfig } from './getCrvConfig';
import { loadBuiltInConfig } from './loadBuiltInConfig';
import { getLocalizedField, normalizeLanguageRecord } from './localizedFields';
import type { DefaultRole, RemoteConfig, TextsAddedToAiPrompts, VoiceList } from './types';

const DEFAULT_MIN_BALANCE_FOR_VOICE = 0;

/** Resolves to undefined if the value is missing or cannot be fetched. */
const tryFetchConfigValue = <K extends keyof RemoteConfig>(
  key: K,
): Promise<RemoteConfig[K] | undefined> =>
  getCrvConfig(key).catch((error: unknown) => {
    logger.warning(`Failed to fetch the configuration value "${key}":`, error);
    return undefined;
  });

/**
 * Returns the roles (AI characters) that new users get. If they cannot be fetched, returns built-in
 * roles.
 */
export async function getDefaultContacts(): Promise<DefaultRole[]> {
  const contacts = await tryFetchConfigValue('defaultContacts');
  if (contacts) return contacts;
  const builtIn = await loadBuiltInConfig();
  return builtIn.defaultContacts;
}

/**
 * Returns the AI prompt for summarising a chat, in the language of the interface. If it cannot be
 * fetched, returns a built-in prompt.
 */
export async function getSummaryPrompt(): Promise<string> {
  const language = getDefaultLanguageCode();
  const prompts = normalizeLanguageRecord(await tryFetchConfigValue('summaryPrompt'));
  // `summaryPrompt` is the prompt for all languages that have no prompt of their own.
  const prompt = prompts?.[language] || prompts?.summaryPrompt;
  if (prompt) return prompt;
  const builtIn = await loadBuiltInConfig();
  return builtIn.getDefaultSummaryPrompt(language);
}

/**
 * Returns the tags by which users can filter the ready-made roles, or undefined if there are none.
 * Rejects if the tags cannot be fetched.
 */
export const getTemplateRoleFilterTags = (): Promise<unknown> =>
  getCrvConfig('templateRoleFilterTags');

/**
 * Returns the tags by which users can filter the list of topics. If the tags cannot be fetched,
 * returns an empty list, and users see the topics without a filter.
 */
export const getTopicTags = async (): Promise<string[]> =>
  (await tryFetchConfigValue('topicFilterTags')) ?? [];

const localizeVoices = ({ male, female }: VoiceList): VoiceList => {
  const language = getDefaultLanguageCode();
  return {
    male: male.map((voice) => getLocalizedField(voice, language)),
    female: female.map((voice) => getLocalizedField(voice, language)),
  };
};

/**
 * Returns the voices that roles (AI characters) can have. If they cannot be fetched, returns the
 * built-in voices.
 */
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

/** Returns the balance that a voice message requires, or the default if it cannot be fetched. */
export async function getMinBalanceForVoice(): Promise<number> {
  const value = await tryFetchConfigValue('minBalanceForVoice');
  return value?.minBalanceForVoice ?? DEFAULT_MIN_BALANCE_FOR_VOICE;
}

/**
 * Returns the stickers in the store, or an empty list if none are configured. Rejects if the
 * request fails, so that a failure does not look like an empty store.
 */
export const getStickerConfigList = async (): Promise<RemoteConfig['stickersManager']> =>
  (await getCrvConfig('stickersManager')) ?? { categories: [] };

/**
 * Returns the texts that are appended to the AI prompts. Rejects if the request fails, so that
 * callers do not cache empty texts.
 */
export const getPromptExtra = async (): Promise<TextsAddedToAiPrompts> =>
  (await getCrvConfig('promptExtra')) ?? { systemPromptExtra: '', backgroundPromptExtra: '' };

/**
 * Returns the current campaign in all languages. Returns an empty object if there is none, or if it
 * cannot be fetched.
 */
export async function getIncentiveActivity(): Promise<RemoteConfig['incentiveActivity']> {
  return normalizeLanguageRecord(await tryFetchConfigValue('incentiveActivity')) ?? {};
}
