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

export type NameOfClearableTextField = keyof typeof SERVER_FIELD_NAMES;

/** Returns the names of the texts that the changes set to an empty string. */
export const getNamesOfClearedTextFields = (
  changes: Partial<Contact>,
): NameOfClearableTextField[] =>
  (Object.keys(SERVER_FIELD_NAMES) as NameOfClearableTextField[]).filter(
    (field) => changes[field] === '',
  );

export const createEmptyServerFields = (fields: readonly NameOfClearableTextField[]): BotRecord =>
  Object.fromEntries(fields.map((field) => [SERVER_FIELD_NAMES[field], '']));
