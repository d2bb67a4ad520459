import { readStoredJson, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { LocalMessage } from '@/model';
import { parseRoleRecalledMessageAction } from './roleRecall';

/*
 * What roles were thinking when they took a message back. The server does not keep it, so it is
 * put aside on the device before the message is uploaded.
 */

/** Letters say less than characters that are words or syllables. */
export const ROLE_RECALL_THOUGHT_LENGTH = { characters: 10, letters: 28 };
const MIN_COUNT = 2;
const MAX_COUNT = 5;
/** A thought that speaks of deleting gives the recall away. */
const TELLTALE = /删除|删掉|删了/;

export const HAS_CHARACTERS =
  /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]/u;
/** Blanks that part no words. */
const NEEDLESS_BLANKS = /(?<![a-z\u00C0-\u024F]) | (?![a-z\u00C0-\u024F])/gi;

function clean(thought: string): string {
  const { characters, letters } = ROLE_RECALL_THOUGHT_LENGTH;
  const text = thought.replace(/\s+/g, ' ').trim();
  if (HAS_CHARACTERS.test(text)) {
    return text.replace(NEEDLESS_BLANKS, '').slice(0, characters).trim();
  }
  if (text.length <= letters) return text;
  const end = text.lastIndexOf(' ', letters);
  return text.slice(0, end > 0 ? end : letters);
}

/** Two to five short thoughts, or nothing when none can be used. */
export function sanitizeRoleRecallInnerThoughts(thoughts: unknown): string[] | null {
  if (!Array.isArray(thoughts)) return null;
  const texts = thoughts.filter((thought): thought is string => typeof thought === 'string');
  if (texts.some((text) => TELLTALE.test(text))) return null;

  const cleaned = texts.map(clean).filter(Boolean).slice(0, MAX_COUNT);
  const last = cleaned.at(-1);
  if (!last) return null;
  while (cleaned.length < MIN_COUNT) cleaned.push(last);
  return cleaned;
}

export const getRoleRecallThoughtsStorageKey = (chatId: string): string =>
  `${STORAGE_KEYS.ROLE_RECALL_THOUGHTS_PREFIX}:${chatId}`;

function readThoughts(chatId: string): Record<string, string[]> {
  const stored = readStoredJson<unknown>(getRoleRecallThoughtsStorageKey(chatId), null);
  if (typeof stored !== 'object' || !stored || Array.isArray(stored)) return {};
  return Object.fromEntries(
    Object.entries(stored).flatMap(([messageId, thoughts]) => {
      const cleaned = sanitizeRoleRecallInnerThoughts(thoughts);
      return cleaned ? [[messageId, cleaned]] : [];
    }),
  );
}

export const getRoleRecallThoughts = (chatId: string, messageId: string): string[] | null =>
  readThoughts(chatId)[messageId] ?? null;

export function saveRoleRecallThoughts(chatId: string, messageId: string, thoughts: unknown): void {
  const cleaned = sanitizeRoleRecallInnerThoughts(thoughts);
  if (!cleaned) return;
  const stored = readThoughts(chatId);
  if (JSON.stringify(stored[messageId]) === JSON.stringify(cleaned)) return;
  SyncStorage.note(
    getRoleRecallThoughtsStorageKey(chatId),
    JSON.stringify({ ...stored, [messageId]: cleaned }),
  );
}

export const clearRoleRecallThoughts = (chatId: string): void =>
  SyncStorage.removeItem(getRoleRecallThoughtsStorageKey(chatId));

/** Puts the thoughts aside that the messages carry. */
export function persistRoleRecallThoughts(chatId: string, messages: LocalMessage[]): void {
  for (const message of messages) {
    const thoughts = parseRoleRecalledMessageAction(message)?.innerThoughts;
    if (thoughts) saveRoleRecallThoughts(chatId, message.id, thoughts);
  }
}
