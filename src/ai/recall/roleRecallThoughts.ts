import { i18n, supportedLanguages, type AppLanguage } from '@/core/i18n';
import { getContacts } from '@/core/state';
import type { LocalMessage } from '@/model';
import {
  getRoleRecallThoughts,
  parseRoleRecalledMessageAction,
  persistRoleRecallThoughts,
  sanitizeRoleRecallInnerThoughts,
  saveRoleRecallThoughts,
} from '@/store/sync';

const DEFAULT_THOUGHTS_ON_MESSAGE_RECALL = ['默认撤回心声1', '默认撤回心声2', '默认撤回心声3'];

/** Converts a role's language code to a language that the app supports. */
export function toRoleRecallLng(languageCode?: string): AppLanguage {
  if (!languageCode || languageCode === 'zh') return 'zh-TW';
  return supportedLanguages.find((language) => language === languageCode) ?? 'en';
}

/**
 * Returns default texts for what a role thought when it recalled a message. Used if the original
 * thoughts are lost.
 */
export function getDefaultRoleRecallThoughts(languageCode?: string): string[] {
  const lng = toRoleRecallLng(languageCode);
  const thoughts = DEFAULT_THOUGHTS_ON_MESSAGE_RECALL.map((key) => i18n.t(key, { lng }));
  return sanitizeRoleRecallInnerThoughts(thoughts) ?? thoughts;
}

const areRoleThoughtsEqual = (a: readonly string[] | null, b: readonly string[]): boolean =>
  !!a && a.length === b.length && a.every((thought, i) => thought === b[i]);

/**
 * Adds the role's thoughts to messages that it has recalled. The thoughts are stored only on the
 * device, not on the server.
 */
export function hydrateRoleRecallThoughts(
  chatId: string,
  messages: LocalMessage[],
  languageCode?: string,
): LocalMessage[] {
  persistRoleRecallThoughts(chatId, messages);
  return messages.map((message) => {
    const recall = parseRoleRecalledMessageAction(message);
    if (!recall) return message;
    const existingThoughts = sanitizeRoleRecallInnerThoughts(recall.innerThoughts);
    const innerThoughts =
      existingThoughts ??
      getRoleRecallThoughts(chatId, message.id) ??
      getDefaultRoleRecallThoughts(languageCode ?? getRoleLanguageCode(chatId));
    // Return the same object if nothing changes, to avoid a re-render.
    if (areRoleThoughtsEqual(existingThoughts, innerThoughts)) return message;
    saveRoleRecallThoughts(chatId, message.id, innerThoughts);
    return { ...message, content: JSON.stringify({ ...recall, innerThoughts }) };
  });
}

const getRoleLanguageCode = (chatId: string): string | undefined =>
  getContacts().find(({ id }) => id === chatId)?.languageCode;
