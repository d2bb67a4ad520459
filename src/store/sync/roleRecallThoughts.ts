import { readStoredJson, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { LocalMessage } from '@/model';
import { parseRoleRecalledMessageAction } from './roleRecall';

/*
 * Stores what roles were thinking when they recalled a message. The server does not store these
 * thoughts, so they are saved on the device before the message is uploaded.
 */

/**
 * The maximum length of a thought: 10 characters in Chinese, Japanese or Korean, or 28 letters in
 * other languages.
 */
export const MAX_THOUGHT_LENGTH_BY_SCRIPT = { characters: 10, letters: 28 };
const MIN_THOUGHTS_PER_RECALL = 2;
const MAX_THOUGHTS_PER_RECALL = 5;
/**
 * Chinese words for "delete". The prompt forbids them in a role's thoughts about a recalled
 * message, so the app discards all of these thoughts if one contains such a word.
 */
const THOUGHT_ABOUT_DELETING_PATTERN = /删除|删掉|删了/;

export const EAST_ASIAN_CHARACTER_PATTERN =
  /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]/u;
/**
 * Matches every space. Captures a space between two Latin letters, together with the letter before
 * it, so that `$1` keeps this space.
 */
const SPACE_PATTERN = /([a-z\u00C0-\u024F] (?=[a-z\u00C0-\u024F]))| /gi;

function shortenThought(thought: string): string {
  const { characters, letters } = MAX_THOUGHT_LENGTH_BY_SCRIPT;
  const text = thought.replace(/\s+/g, ' ').trim();
  if (EAST_ASIAN_CHARACTER_PATTERN.test(text)) {
    // Remove the spaces from East Asian text, but keep those between Latin words, as in "my cat".
    return text.replace(SPACE_PATTERN, '$1').slice(0, characters).trim();
  }
  if (text.length <= letters) return text;
  const end = text.lastIndexOf(' ', letters);
  return text.slice(0, end > 0 ? end : letters);
}

/**
 * Returns two to five short thoughts, or null if there are no thoughts to show. If there is only
 * one thought, returns it twice.
 */
export function sanitizeRoleRecallInnerThoughts(thoughts: unknown): string[] | null {
  if (!Array.isArray(thoughts)) return null;
  const texts = thoughts.filter((thought): thought is string => typeof thought === 'string');
  if (texts.some((text) => THOUGHT_ABOUT_DELETING_PATTERN.test(text))) return null;

  const shortTexts = texts.map(shortenThought).filter(Boolean).slice(0, MAX_THOUGHTS_PER_RECALL);
  const lastText = shortTexts.at(-1);
  if (!lastText) return null;
  while (shortTexts.length < MIN_THOUGHTS_PER_RECALL) shortTexts.push(lastText);
  return shortTexts;
}

export const getRoleRecallThoughtsStorageKey = (chatId: string): string =>
  `${STORAGE_KEYS.ROLE_RECALL_THOUGHTS_PREFIX}:${chatId}`;

function readRoleThoughtsByMessageId(chatId: string): Record<string, string[]> {
  const stored = readStoredJson<unknown>(getRoleRecallThoughtsStorageKey(chatId), null);
  if (typeof stored !== 'object' || !stored || Array.isArray(stored)) return {};
  return Object.fromEntries(
    Object.entries(stored).flatMap(([messageId, thoughts]) => {
      const texts = sanitizeRoleRecallInnerThoughts(thoughts);
      return texts ? [[messageId, texts]] : [];
    }),
  );
}

export const getRoleRecallThoughts = (chatId: string, messageId: string): string[] | null =>
  readRoleThoughtsByMessageId(chatId)[messageId] ?? null;

export function saveRoleRecallThoughts(chatId: string, messageId: string, thoughts: unknown): void {
  const texts = sanitizeRoleRecallInnerThoughts(thoughts);
  if (!texts) return;
  const stored = readRoleThoughtsByMessageId(chatId);
  if (JSON.stringify(stored[messageId]) === JSON.stringify(texts)) return;
  SyncStorage.trySetItem(
    getRoleRecallThoughtsStorageKey(chatId),
    JSON.stringify({ ...stored, [messageId]: texts }),
  );
}

export const clearRoleRecallThoughts = (chatId: string): void =>
  SyncStorage.removeItem(getRoleRecallThoughtsStorageKey(chatId));

/**
 * Saves what the roles thought about messages that they have recalled (taken back). The server does
 * not store these thoughts.
 */
export function persistRoleRecallThoughts(chatId: string, messages: LocalMessage[]): void {
  for (const message of messages) {
    const thoughts = parseRoleRecalledMessageAction(message)?.innerThoughts;
    if (thoughts) saveRoleRecallThoughts(chatId, message.id, thoughts);
  }
}
