import { getContacts } from '@/core/state';
import type { LocalMessage } from '@/model';
import {
  getRoleRecallThoughts,
  parseRoleRecalledMessageAction,
  persistRoleRecallThoughts,
  sanitizeRoleRecallInnerThoughts,
  saveRoleRecallThoughts,
} from '@/store/sync';

/** Roles think in their own language, whatever that of the interface is. */
const DEFAULT_THOUGHTS = {
  'zh-TW': ['手太快了', '她沒看見吧', '先裝沒事'],
  en: ['Too fast', 'Unseen?', 'Act normal'],
  ja: ['早すぎた', '見られてない', '平気なフリ'],
  ko: ['너무빨랐어', '안봤겠지', '그냥넘어가'],
  ind: ['Keburu', 'Tak dibaca', 'Pura-pura'],
};

type ThoughtLanguage = keyof typeof DEFAULT_THOUGHTS;

/** The language in which a role with this language code thinks. */
export function toRoleRecallLng(languageCode?: string): ThoughtLanguage {
  if (!languageCode || languageCode === 'zh') return 'zh-TW';
  return Object.hasOwn(DEFAULT_THOUGHTS, languageCode) ? (languageCode as ThoughtLanguage) : 'en';
}

/** What a role was thinking when nobody knows it any more. */
export function getDefaultRoleRecallThoughts(languageCode?: string): string[] {
  const thoughts = DEFAULT_THOUGHTS[toRoleRecallLng(languageCode)];
  return sanitizeRoleRecallInnerThoughts(thoughts) ?? thoughts;
}

const isSame = (a: readonly string[] | null, b: readonly string[]): boolean =>
  !!a && a.length === b.length && a.every((thought, i) => thought === b[i]);

/** Gives back to what roles took back the thoughts that the server does not keep. */
export function hydrateRoleRecallThoughts(
  chatId: string,
  messages: LocalMessage[],
  languageCode?: string,
): LocalMessage[] {
  persistRoleRecallThoughts(chatId, messages);
  return messages.map((message) => {
    const recall = parseRoleRecalledMessageAction(message);
    if (!recall) return message;
    const own = sanitizeRoleRecallInnerThoughts(recall.innerThoughts);
    const innerThoughts =
      own ??
      getRoleRecallThoughts(chatId, message.id) ??
      getDefaultRoleRecallThoughts(languageCode ?? getLanguage(chatId));
    // A message that stays the same is not drawn again.
    if (isSame(own, innerThoughts)) return message;
    saveRoleRecallThoughts(chatId, message.id, innerThoughts);
    return { ...message, content: JSON.stringify({ ...recall, innerThoughts }) };
  });
}

const getLanguage = (chatId: string): string | undefined =>
  getContacts().find(({ id }) => id === chatId)?.languageCode;
