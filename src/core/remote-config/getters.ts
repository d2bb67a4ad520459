import { getDefaultLanguageCode } from '../i18n';
import { getBuiltInContacts, type RoleSeed } from './defaultRoles';
import { getCrvConfig } from './getCrvConfig';
import { getLocalizedField, normalizeLanguageRecord } from './localizedFields';
import { getDefaultSummaryPrompt } from './summaryPrompts';
import type { PromptExtra, RemoteConfig, VoiceList } from './types';
import { voices } from './voices';

const MIN_BALANCE_FOR_VOICE = 0;

/** A key's value, or the fallback when it is missing or cannot be read. */
async function readOr<K extends keyof RemoteConfig, T>(
  key: K,
  fallback: () => T,
): Promise<RemoteConfig[K] | T> {
  try {
    return (await getCrvConfig(key)) ?? fallback();
  } catch {
    return fallback();
  }
}

export const getDefaultContacts = (): Promise<RoleSeed[]> =>
  readOr('defaultContacts', () => getBuiltInContacts(getDefaultLanguageCode()));

/** How a conversation is summarised, in the language of the interface. */
export async function getSummaryPrompt(): Promise<string> {
  const language = getDefaultLanguageCode();
  const prompts = normalizeLanguageRecord(await readOr('summaryPrompt', () => undefined));
  return prompts?.[language] || prompts?.summaryPrompt || getDefaultSummaryPrompt(language);
}

/** Rejects when they cannot be read. */
export const getTemplateRoleFilterTags = () => getCrvConfig('templateRoleFilterTags');

export const getTopicTags = (): Promise<string[]> => readOr('topicFilterTags', () => []);

const localizeVoices = ({ male, female }: VoiceList): VoiceList => {
  const language = getDefaultLanguageCode();
  return {
    male: male.map((voice) => getLocalizedField(voice, language)),
    female: female.map((voice) => getLocalizedField(voice, language)),
  };
};

export async function getVoiceList(): Promise<VoiceList> {
  try {
    return localizeVoices((await getCrvConfig('voiceList')) ?? voices);
  } catch {
    return localizeVoices(voices);
  }
}

export async function getMinBalanceForVoice(): Promise<number> {
  const value = await readOr('minBalanceForVoice', () => undefined);
  return value?.minBalanceForVoice ?? MIN_BALANCE_FOR_VOICE;
}

export const getStickerConfigList = (): Promise<RemoteConfig['stickersManager']> =>
  readOr('stickersManager', () => ({ categories: [] }));

export const getPromptExtra = (): Promise<PromptExtra> =>
  readOr('promptExtra', () => ({ systemPromptExtra: '', backgroundPromptExtra: '' }));

/** The running campaign by language; empty when there is none. */
export async function getIncentiveActivity(): Promise<RemoteConfig['incentiveActivity']> {
  return normalizeLanguageRecord(await readOr('incentiveActivity', () => undefined)) ?? {};
}
