import type { Contact } from '@/model';
import type { BotRecord } from './botRecord';

/** Texts of a role that the user can leave empty, with their field names on the server. */
const SERVER_FIELDS_BY_CLEARABLE_TEXT = {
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

export type NameOfClearableTextField = keyof typeof SERVER_FIELDS_BY_CLEARABLE_TEXT;

/** Returns the names of the texts that the changes set to an empty string. */
export const getNamesOfClearedTextFields = (
  changes: Partial<Contact>,
): NameOfClearableTextField[] =>
  (Object.keys(SERVER_FIELDS_BY_CLEARABLE_TEXT) as NameOfClearableTextField[]).filter(
    (field) => changes[field] === '',
  );

export const createUpdateThatClearsTexts = (
  fields: readonly NameOfClearableTextField[],
): BotRecord =>
  Object.fromEntries(fields.map((field) => [SERVER_FIELDS_BY_CLEARABLE_TEXT[field], '']));
