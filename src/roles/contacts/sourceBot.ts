import type { Contact } from '@/model';
import { pickFields } from './fields';

/*
 * Many roles follow a bot on the server: the public role that they were copied from, or their own
 * one when it is reviewed there.
 */

export const BOT_RUNTIME_KEYS = [
  'reviewStatus',
  'viewerStatus',
  'canChat',
  'canEdit',
  'canEditReason',
  'settingVersion',
  'roleType',
] as const satisfies (keyof Contact)[];

export const BOT_TAG_KEYS = [
  'gender',
  'age',
  'height',
  'birthday',
  'identity',
] as const satisfies (keyof Contact)[];

/** What a public role shows of itself, and what a copy takes from it. */
export const PUBLIC_ROLE_KEYS = [
  'name',
  'gender',
  'avatar',
  'backgrounds',
  'aiPersona',
  'speakingStyle',
  'commonExpressions',
  'greeting',
  'age',
  'height',
  'birthday',
  'appearance',
  'identity',
  'intro',
  'firstMeeting',
  'creatorName',
  'creatorWords',
] as const satisfies (keyof Contact)[];

export const BOT_PERSONA_KEYS = [...PUBLIC_ROLE_KEYS, 'creationMode'] as const;

export const BOT_MEDIA_KEYS = ['avatar', 'backgrounds'] as const satisfies (keyof Contact)[];

type Role = Partial<Contact>;

export const pickBotRuntimeFields = (record: Role) => pickFields(record, BOT_RUNTIME_KEYS);
export const pickBotTags = (record: Role) => pickFields(record, BOT_TAG_KEYS);
export const pickBotMediaFields = (record: Role) => pickFields(record, BOT_MEDIA_KEYS);
export const pickBotSettings = (record: Role) =>
  pickFields(record, [...BOT_RUNTIME_KEYS, ...BOT_PERSONA_KEYS]);

/** The bot that a role follows. A basic role of the user's own making follows none. */
export const resolveBotDetailId = (contact: Role): string | undefined =>
  contact.templateId ||
  (contact.creationMode === 'professional' ? contact.serverId : undefined) ||
  undefined;

/** What AI jobs name beside the version of the settings. */
export const resolveBotTemplateId = resolveBotDetailId;

export const isSourceDeleted = (contact?: Pick<Contact, 'sourceDeleted'> | null): boolean =>
  contact?.sourceDeleted === true;

type SettingVersion = Contact['settingVersion'] | null;

export const isVersionChanged = (local: SettingVersion, remote: SettingVersion): boolean =>
  remote != null && remote !== '' && remote !== local;

/** A copy of a creator's professional role always takes the creator's present persona. */
export const shouldRefreshBotSettings = (contact: Role, bot: Role): boolean =>
  (!!contact.templateId && bot.creationMode === 'professional') ||
  isVersionChanged(contact.settingVersion, bot.settingVersion);

/** The role with its bot's state over it: all of its settings, or only how it stands. */
export const mergeBotDetail = (
  contact: Contact,
  bot: Role,
  mode: 'settings' | 'runtime',
): Contact => ({
  ...contact,
  ...(mode === 'settings' ? pickBotSettings(bot) : pickBotRuntimeFields(bot)),
  ...pickBotMediaFields(bot),
  ...pickBotTags(bot),
});
