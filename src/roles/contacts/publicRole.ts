import type { Contact } from '@/model';
import { getContactDefaultValues } from './defaults';
import { omitFields, pickDefinedFields } from './filterFields';
import { PUBLIC_ROLE_FIELDS } from './sourceBot';

/** The fields that belong to the user who chats with a role, not to its creator. */
const USER_SPECIFIC_FIELDS: ReadonlySet<string> = new Set<keyof Contact>([
  'myPersona',
  'voice',
  'msgRange',
  'autoSummary',
  'memoryCount',
  'memories',
  'memoryList',
  'stickersFrequency',
  'pokeFrequency',
  'momentFrequency',
  'disableSticker',
  'disableTap',
  'disableActionDescription',
  'allowTransfer',
  'languageCode',
  'tapSuffix',
  'background',
]);

export const pickPlazaRolePublicFields = (record: Partial<Contact>) =>
  pickDefinedFields(record, PUBLIC_ROLE_FIELDS);

/**
 * Prepares a public role (a role from the "plaza") for a user who begins to chat with the role.
 * Replaces the creator's chat settings with the default settings.
 */
export const withPlazaCreateUserDefaults = <T extends Partial<Contact>>(record: T) => ({
  ...omitFields(record, (_, name) => USER_SPECIFIC_FIELDS.has(name)),
  ...getContactDefaultValues(),
});
