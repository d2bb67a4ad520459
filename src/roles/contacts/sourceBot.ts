import type { Contact } from '@/model';
import { pickDefinedFields } from './filterFields';

/*
 * A bot is the server's record of a role. The source of a role is the bot from which the device
 * updates the role's settings:
 *
 * - For a copy of a public role, the source is the bot of the public role.
 * - The server reviews the user's own roles with the creation mode `professional`, so the source of
 *   such a role is its own bot.
 * - All other roles have no source.
 */

/** The fields that hold the state of a bot on the server, such as the review status. */
export const BOT_RUNTIME_KEYS = [
  'reviewStatus',
  'viewerStatus',
  'canChat',
  'canEdit',
  'canEditReason',
  'settingVersion',
  'roleType',
] as const satisfies (keyof Contact)[];

/** The short facts that a role's profile shows as tags. */
export const BOT_TAG_KEYS = [
  'gender',
  'age',
  'height',
  'birthday',
  'identity',
] as const satisfies (keyof Contact)[];

/** Fields that a public role shows, and that copies of the role receive. */
export const PUBLIC_ROLE_FIELDS = [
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

export const BOT_PERSONA_KEYS = [...PUBLIC_ROLE_FIELDS, 'creationMode'] as const;

export const BOT_MEDIA_KEYS = ['avatar', 'backgrounds'] as const satisfies (keyof Contact)[];

type PartialRole = Partial<Contact>;

/** Returns the state of a bot on the server, such as the review status. */
export const pickBotRuntimeFields = (record: PartialRole) =>
  pickDefinedFields(record, BOT_RUNTIME_KEYS);
export const pickBotTags = (record: PartialRole) => pickDefinedFields(record, BOT_TAG_KEYS);
export const pickBotMediaFields = (record: PartialRole) =>
  pickDefinedFields(record, BOT_MEDIA_KEYS);
export const pickBotSettings = (record: PartialRole) =>
  pickDefinedFields(record, [...BOT_RUNTIME_KEYS, ...BOT_PERSONA_KEYS]);

/**
 * Returns the id of the bot (the server's record of a role) from which the device updates a role's
 * details. For a copy, this is the bot of the copied role. For the user's own roles with the
 * creation mode `professional`, it is the role's own bot. All other roles have no such bot.
 */
export const resolveBotDetailId = (contact: PartialRole): string | undefined =>
  contact.templateId ||
  (contact.creationMode === 'professional' ? contact.serverId : undefined) ||
  undefined;

/** Returns the same id as `resolveBotDetailId`. AI jobs contain this id as `botTemplateId`. */
export const resolveBotTemplateId = resolveBotDetailId;

export const isSourceDeleted = (contact?: Pick<Contact, 'sourceDeleted'> | null): boolean =>
  contact?.sourceDeleted === true;

type SettingVersion = Contact['settingVersion'] | null;

export const isVersionChanged = (local: SettingVersion, remote: SettingVersion): boolean =>
  remote != null && remote !== '' && remote !== local;

/**
 * Whether to update a role's persona from its source. Always true for copies of roles with the
 * creation mode `professional`. For all other roles, true if the source has a new version.
 */
export const shouldRefreshBotSettings = (contact: PartialRole, bot: PartialRole): boolean =>
  (!!contact.templateId && bot.creationMode === 'professional') ||
  isVersionChanged(contact.settingVersion, bot.settingVersion);

/**
 * Updates a role on this device with the images, facts (such as the age) and state (such as the
 * review status) of a bot. With the mode `settings`, also updates the persona.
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
