import type { Contact } from '@/model';
import type { BotRecord } from './botRecord';

/** Texts of a role that the user can leave empty, with their field names on the server. */
const SERVER_FIELDS_BY_OPTIONAL_ROLE_TEXT = {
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

export type OptionalRoleTextField = keyof typeof SERVER_FIELDS_BY_OPTIONAL_ROLE_TEXT;

export const getNamesOfClearedTextFields = (changes: Partial<Contact>): OptionalRoleTextField[] =>
  (Object.keys(SERVER_FIELDS_BY_OPTIONAL_ROLE_TEXT) as OptionalRoleTextField[]).filter(
    (field) => changes[field] === '',
  );

export const createUpdateThatClearsTexts = (fields: readonly OptionalRoleTextField[]): BotRecord =>
  Object.fromEntries(fields.map((field) => [SERVER_FIELDS_BY_OPTIONAL_ROLE_TEXT[field], '']));
