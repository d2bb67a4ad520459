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

/**
 * Returns an empty server field for each empty text in `changes`, so that the server clears the
 * text.
 */
export function getServerFieldsToClear(changes: object): BotRecord {
  const clearedTexts = Object.entries(SERVER_FIELDS_BY_OPTIONAL_ROLE_TEXT).filter(
    ([field]) => (changes as Record<string, unknown>)[field] === '',
  );
  return Object.fromEntries(clearedTexts.map(([, serverField]) => [serverField, '']));
}
