import type { Contact } from '@/model';
import type { BotRecord } from './botRecord';

/** Texts of a role that the user can leave empty, with their field names on the server. */
const SERVER_FIELD_NAMES = {
  aiPersona: 'persona',
  speakingStyle: 'speakingStyle',
  commonExpressions: 'commonExpressions',
  greeting: 'greeting',
  appearance: 'appearance',
  identity: 'identity',
  intro: 'description',
  firstMeeting: 'initialMeeting',
  creatorWords: 'creatorMessage',
  myPersona: 'userPersona',
} as const satisfies Partial<Record<keyof Contact, keyof BotRecord>>;

export type ClearableTextName = keyof typeof SERVER_FIELD_NAMES;

/** Returns the names of the texts that the changes set to an empty string. */
export const findClearedTextNames = (changes: Partial<Contact>): ClearableTextName[] =>
  (Object.keys(SERVER_FIELD_NAMES) as ClearableTextName[]).filter((field) => changes[field] === '');

export const createEmptyServerFields = (fields: readonly ClearableTextName[]): BotRecord =>
  Object.fromEntries(fields.map((field) => [SERVER_FIELD_NAMES[field], '']));
