import { getDefaultLanguageCode } from '../i18n';
import { getCrvConfig } from './getCrvConfig';
import { loadBuiltIn } from './loadBuiltIn';
import { getLocalizedField, normalizeLanguageRecord } from './localizedFields';
import type { PromptExtra, RemoteConfig, RoleSeed, VoiceList } from './types';

const MIN_BALANCE_FOR_VOICE = 0;

/** A key's value, or the fallback when it is missing or cannot be read. */
async function readOr<K extends keyof RemoteConfig, T>(
  key: K,
  fallback: () => T | Promise<T>,
): Promise<RemoteConfig[K] | T> {
  const value = await getCrvConfig(key).catch(() => undefined);
  return value ?? fallback();
}

export const getDefaultContacts = (): Promise<RoleSeed[]> =>
  readOr('defaultContacts', async () => (await loadBuiltIn()).defaultContacts);

/** How a conversation is summarised, in the language of the interface. */
export async function getSummaryPrompt(): Promise<string> {
  const language = getDefaultLanguageCode();
  const prompts = normalizeLanguageRecord(await readOr('summaryPrompt', () => undefined));
  const prompt = prompts?.[language] || prompts?.summaryPrompt;
  return prompt || (await loadBuiltIn()).getDefaultSummaryPrompt(language);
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
  const sent = await getCrvConfig('voiceList')
    .then((list) => list && localizeVoices(list))
    .catch(() => undefined);
  return sent ?? localizeVoices((await loadBuiltIn()).voices);
}

export async function getMinBalanceForVoice(): Promise<number> {
  const value = await readOr('minBalanceForVoice', () => undefined);
  return value?.minBalanceForVoice ?? MIN_BALANCE_FOR_VOICE;
}

/** The store of stickers. Rejects when it cannot be read, which is not the same as an empty one. */
export const getStickerConfigList = async (): Promise<RemoteConfig['stickersManager']> =>
  (await getCrvConfig('stickersManager')) ?? { categories: [] };

/** Rejects when it cannot be read: chats would do without it for as long as the answer is kept. */
export const getPromptExtra = async (): Promise<PromptExtra> =>
  (await getCrvConfig('promptExtra')) ?? { systemPromptExtra: '', backgroundPromptExtra: '' };

/** The running campaign by language; empty when there is none. */
export async function getIncentiveActivity(): Promise<RemoteConfig['incentiveActivity']> {
  return normalizeLanguageRecord(await readOr('incentiveActivity', () => undefined)) ?? {};
}
