import type { Contact } from '@/model';
import { getContactDefaultValues } from './defaults';
import { dropFields, pickFields } from './fields';
import { PUBLIC_ROLE_KEYS } from './sourceBot';

/** What belongs to whoever chats with a role, and never to its creator. */
const USER_FIELDS: ReadonlySet<string> = new Set<keyof Contact>([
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
  pickFields(record, PUBLIC_ROLE_KEYS);

/** A public role's copy starts with the user's own settings. */
export const withPlazaCreateUserDefaults = <T extends Partial<Contact>>(record: T) => ({
  ...dropFields(record, (_, name) => USER_FIELDS.has(name)),
  ...getContactDefaultValues(),
});
