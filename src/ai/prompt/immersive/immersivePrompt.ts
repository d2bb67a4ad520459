import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { Contact, LocalMessage, UserProfile } from '@/model';
import type { AiRequestMessage } from '../../jobs/completionRequest';
import { getFrequencySettings } from '../frequency';
import { buildPromptHistoryMessages } from '../history/promptHistory';
import { transformMessagesForAI } from '../history/transformMessagesForAI';
import { DEFAULT_REPLY_LANGUAGE_CODE } from '../replyLanguage';
import { buildSystemInstruction } from '../systemInstruction';
import {
  DEFAULT_IMMERSIVE_ROLEPLAY_SYSTEM_PROMPT_TEMPLATE,
  IMMERSIVE_ROLEPLAY_SYSTEM_PROMPT_PLACEHOLDERS,
} from './promptTemplate';

const PROMPT_OVERRIDE_KEY = STORAGE_KEYS.IMMERSIVE_ROLEPLAY_SYSTEM_PROMPT_OVERRIDE;

/**
 * Returns the custom prompt template that is stored on this device. Returns '' if the app should
 * use its default template.
 */
export const getImmersiveRoleplaySystemPromptOverride = (): string =>
  SyncStorage.getItem(PROMPT_OVERRIDE_KEY) ?? '';

export const setImmersiveRoleplaySystemPromptOverride = (template: string): void =>
  template
    ? SyncStorage.setItem(PROMPT_OVERRIDE_KEY, template)
    : SyncStorage.removeItem(PROMPT_OVERRIDE_KEY);

export const getDefaultImmersiveRoleplaySystemPromptTemplate = (): string =>
  DEFAULT_IMMERSIVE_ROLEPLAY_SYSTEM_PROMPT_TEMPLATE;

const UNKNOWN_VALUE_TEXT = '未設定';

const GENDER_NAMES: Readonly<Record<string, string>> = { male: '男', female: '女', other: '其他' };

/** Encodes user-written text as JSON, so that the text cannot add lines or tags to the prompt. */
const encodePromptValue = (value: unknown): string =>
  JSON.stringify(String(value ?? '').trim() || UNKNOWN_VALUE_TEXT)
    .replaceAll('<', '\\u003C')
    .replaceAll('>', '\\u003E');

const formatFields = (fields: readonly [label: string, value: unknown][]): string =>
  fields.map(([label, value]) => `${label}：${encodePromptValue(value)}`).join('\n');

const describeRole = (role: Contact): string =>
  formatFields([
    ['角色姓名', role.name],
    ['性別／代詞', GENDER_NAMES[role.gender ?? '']],
    ['年齡', role.age],
    ['身高', role.height],
    ['生日', role.birthday],
    ['外貌', role.appearance],
    ['身份', role.identity],
    ['角色簡介', role.intro],
    ['核心人設', role.aiPersona],
    ['初遇設定', role.firstMeeting],
    ['說話風格', role.speakingStyle],
    ['常用口頭禪', role.commonExpressions],
    ['當前狀態', [role.status, role.isBusy && '忙碌'].filter(Boolean).join('；')],
  ]);

const describeUser = ({ myPersona }: Contact, { name, gender }: UserProfile): string =>
  formatFields([
    ['User 姓名', name],
    ['User 性別', GENDER_NAMES[gender ?? '']],
    ['User 人設', myPersona],
  ]);

/**
 * Builds the system prompt for the story mode, in which the role replies with the next part of a
 * story.
 */
export function getImmersiveRoleplaySystemPrompt(contact: Contact, profile: UserProfile): string {
  const { roleName, roleData, userData } = IMMERSIVE_ROLEPLAY_SYSTEM_PROMPT_PLACEHOLDERS;
  const values: Readonly<Record<string, string>> = {
    [roleName]: encodePromptValue(contact.name),
    [roleData]: describeRole(contact),
    [userData]: describeUser(contact, profile),
  };
  const template =
    getImmersiveRoleplaySystemPromptOverride() || DEFAULT_IMMERSIVE_ROLEPLAY_SYSTEM_PROMPT_TEMPLATE;
  // Replace all placeholders in one pass, so that a persona that contains a placeholder stays
  // unchanged.
  return template.replace(
    /\{\{(?:roleName|roleData|userData)\}\}/g,
    (name) => values[name] ?? name,
  );
}

/** Builds the request for the next part of a story. */
export function buildImmersiveRoleplayRequest({
  messages,
  contact,
  profile,
  extraContext,
}: {
  /** The messages to include, oldest first. */
  messages: readonly LocalMessage[];
  contact: Contact;
  profile: UserProfile;
  /** The description of an event to which the role reacts. */
  extraContext?: string;
}): AiRequestMessage[] {
  const promptMessages = transformMessagesForAI(messages, getFrequencySettings(contact), {
    profileUserId: profile.id,
    contactUserId: contact.id,
  });
  const instruction = buildSystemInstruction({ languageCode: DEFAULT_REPLY_LANGUAGE_CODE });
  return [
    { role: 'system', content: getImmersiveRoleplaySystemPrompt(contact, profile) },
    ...buildPromptHistoryMessages(promptMessages),
    ...(extraContext
      ? [{ role: 'user' as const, content: `補充已確認事件：${encodePromptValue(extraContext)}` }]
      : []),
    { role: 'user', content: instruction },
  ];
}
