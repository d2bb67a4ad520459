import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { Contact, LocalMessage, UserProfile } from '@/model';
import type { AiMessage } from '../../jobs/completionJob';
import { getFrequencySettings } from '../frequency';
import { buildPromptHistoryMessages } from '../history/promptHistory';
import { transformMessagesForAI } from '../history/transformMessagesForAI';
import { DEFAULT_REPLY_LANGUAGE_CODE } from '../replyLanguage';
import { buildSystemInstruction } from '../systemInstruction';
import {
  DEFAULT_IMMERSIVE_ROLEPLAY_SYSTEM_PROMPT_TEMPLATE,
  IMMERSIVE_ROLEPLAY_SYSTEM_PROMPT_PLACEHOLDERS,
} from './promptTemplate';

const OVERRIDE = STORAGE_KEYS.IMMERSIVE_ROLEPLAY_SYSTEM_PROMPT_OVERRIDE;

/** Another template, which stands in for the built-in one on this device; empty when none does. */
export const getImmersiveRoleplaySystemPromptOverride = (): string =>
  SyncStorage.getItem(OVERRIDE) ?? '';

export const setImmersiveRoleplaySystemPromptOverride = (template: string): void =>
  template ? SyncStorage.setItem(OVERRIDE, template) : SyncStorage.removeItem(OVERRIDE);

export const getDefaultImmersiveRoleplaySystemPromptTemplate = (): string =>
  DEFAULT_IMMERSIVE_ROLEPLAY_SYSTEM_PROMPT_TEMPLATE;

const UNKNOWN = '未設定';

const GENDERS: Readonly<Record<string, string>> = { male: '男', female: '女', other: '其他' };

/** What people wrote, as data: it can neither end its line nor pass for markup. */
const encodePromptValue = (value: unknown): string =>
  JSON.stringify(String(value ?? '').trim() || UNKNOWN)
    .replaceAll('<', '\\u003C')
    .replaceAll('>', '\\u003E');

const describe = (fields: readonly [label: string, value: unknown][]): string =>
  fields.map(([label, value]) => `${label}：${encodePromptValue(value)}`).join('\n');

const describeRole = (role: Contact): string =>
  describe([
    ['角色姓名', role.name],
    ['性別／代詞', GENDERS[role.gender ?? '']],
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
  describe([
    ['User 姓名', name],
    ['User 性別', GENDERS[gender ?? '']],
    ['User 人設', myPersona],
  ]);

/** The rules of a chat that is played as a story, with the two who play it. */
export function getImmersiveRoleplaySystemPrompt(contact: Contact, profile: UserProfile): string {
  const { roleName, roleData, userData } = IMMERSIVE_ROLEPLAY_SYSTEM_PROMPT_PLACEHOLDERS;
  const values: Readonly<Record<string, string>> = {
    [roleName]: encodePromptValue(contact.name),
    [roleData]: describeRole(contact),
    [userData]: describeUser(contact, profile),
  };
  const template =
    getImmersiveRoleplaySystemPromptOverride() || DEFAULT_IMMERSIVE_ROLEPLAY_SYSTEM_PROMPT_TEMPLATE;
  // In one pass, so that a persona that speaks of placeholders stays as it was written.
  return template.replace(
    /\{\{(?:roleName|roleData|userData)\}\}/g,
    (name) => values[name] ?? name,
  );
}

/** Everything that a model needs to go on with the story. */
export function buildImmersiveRoleplayRequest({
  messages,
  contact,
  profile,
  extraContext,
}: {
  /** The history window, oldest first. */
  messages: readonly LocalMessage[];
  contact: Contact;
  profile: UserProfile;
  /** An event that the role is to react to. */
  extraContext?: string;
}): AiMessage[] {
  const told = transformMessagesForAI(messages, getFrequencySettings(contact), {
    profileUserId: profile.id,
    contactUserId: contact.id,
  });
  const instruction = buildSystemInstruction({ languageCode: DEFAULT_REPLY_LANGUAGE_CODE });
  return [
    { role: 'system', content: getImmersiveRoleplaySystemPrompt(contact, profile) },
    ...buildPromptHistoryMessages(told),
    ...(extraContext
      ? [{ role: 'user' as const, content: `補充已確認事件：${encodePromptValue(extraContext)}` }]
      : []),
    { role: 'user', content: instruction },
  ];
}
