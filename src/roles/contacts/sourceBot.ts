import type { Contact } from '@/model';
import { pickDefinedFields } from './pickDefinedFields';

/*
 * The source of a role is the bot from which the device updates the role's settings. For a copied
 * role, this is the public role that was copied. For a professional role of the user's own, which
 * the server reviews, it is the role's own bot. All other roles have no source.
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

/** Fields that a public role shows, and that copies of the role receive. */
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

type PartialRole = Partial<Contact>;

export const pickBotRuntimeFields = (record: PartialRole) =>
  pickDefinedFields(record, BOT_RUNTIME_KEYS);
export const pickBotTags = (record: PartialRole) => pickDefinedFields(record, BOT_TAG_KEYS);
export const pickBotMediaFields = (record: PartialRole) =>
  pickDefinedFields(record, BOT_MEDIA_KEYS);
export const pickBotSettings = (record: PartialRole) =>
  pickDefinedFields(record, [...BOT_RUNTIME_KEYS, ...BOT_PERSONA_KEYS]);

/** Returns the id of the role's source, or undefined if the role has no source. */
export const resolveBotDetailId = (contact: PartialRole): string | undefined =>
  contact.templateId ||
  (contact.creationMode === 'professional' ? contact.serverId : undefined) ||
  undefined;

/**
 * Returns the id of the role's source. AI jobs send this id together with the version of the
 * source's settings.
 */
export const resolveBotTemplateId = resolveBotDetailId;

export const isSourceDeleted = (contact?: Pick<Contact, 'sourceDeleted'> | null): boolean =>
  contact?.sourceDeleted === true;

type SettingVersion = Contact['settingVersion'] | null;

export const isVersionChanged = (local: SettingVersion, remote: SettingVersion): boolean =>
  remote != null && remote !== '' && remote !== local;

/**
 * Whether to update a role's persona from its source. Copies of professional roles are always
 * updated.
 */
export const shouldRefreshBotSettings = (contact: PartialRole, bot: PartialRole): boolean =>
  (!!contact.templateId && bot.creationMode === 'professional') ||
  isVersionChanged(contact.settingVersion, bot.settingVersion);

/**
 * Updates a role from its source: its images, facts such as its age, and its state, such as the
 * review status. The mode `settings` also replaces the persona.
 */
export const mergeBotDetail = (
  contact: Contact,
  bot: PartialRole,
  mode: 'settings' | 'runtime',
): Contact => ({
  ...contact,
  ...(mode === 'settings' ? pickBotSettings(bot) : pickBotRuntimeFields(bot)),
  ...pickBotMediaFields(bot),
  ...pickBotTags(bot),
});
