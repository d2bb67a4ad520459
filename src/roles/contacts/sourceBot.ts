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

/** The fields that the server sets in its record of a role (the bot), such as the review status. */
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

type PartialContact = Partial<Contact>;

/** Returns only the fields that hold the bot's state on the server, such as the review status. */
export const pickBotRuntimeFields = (record: PartialContact) =>
  pickDefinedFields(record, BOT_RUNTIME_KEYS);
export const pickBotTags = (record: PartialContact) => pickDefinedFields(record, BOT_TAG_KEYS);
export const pickBotMediaFields = (record: PartialContact) =>
  pickDefinedFields(record, BOT_MEDIA_KEYS);
export const pickBotSettings = (record: PartialContact) =>
  pickDefinedFields(record, [...BOT_RUNTIME_KEYS, ...BOT_PERSONA_KEYS]);

/**
 * Returns the id of the bot (the server's record of a role) that contains a role's newest details.
 * For a copied role, this is the bot of the original role. Returns undefined for the user's own
 * roles, unless their creation mode is `professional`.
 */
export const resolveBotDetailId = (contact: PartialContact): string | undefined =>
  contact.templateId ||
  (contact.creationMode === 'professional' ? contact.serverId : undefined) ||
  undefined;

/** An alias, because requests to the AI name this id `botTemplateId`. */
export const resolveBotTemplateId = resolveBotDetailId;

export const isSourceDeleted = (contact?: Pick<Contact, 'sourceDeleted'> | null): boolean =>
  contact?.sourceDeleted === true;

type RoleSettingsVersion = Contact['settingVersion'] | null;

export const isVersionChanged = (
  local: RoleSettingsVersion,
  remote: RoleSettingsVersion,
): boolean => remote != null && remote !== '' && remote !== local;

/**
 * Whether to update a role's persona from `bot`, the record on the server: always for copies of
 * roles with the creation mode `professional`, otherwise only if `bot` has a new version.
 */
export const shouldRefreshBotSettings = (contact: PartialContact, bot: PartialContact): boolean =>
  (!!contact.templateId && bot.creationMode === 'professional') ||
  isVersionChanged(contact.settingVersion, bot.settingVersion);

/**
 * Updates a role with data from the server. The mode `runtime` keeps the role's name and most of
 * its texts, such as `aiPersona` and `greeting`.
 */
export const mergeBotDetail = (
  contact: Contact,
  bot: PartialContact,
  mode: 'settings' | 'runtime',
): Contact => ({
  ...contact,
  ...(mode === 'settings' ? pickBotSettings(bot) : pickBotRuntimeFields(bot)),
  ...pickBotMediaFields(bot),
  ...pickBotTags(bot),
});
