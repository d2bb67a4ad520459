import { getSessionSignal } from '@/core/events';
import { getAppLanguage } from '@/core/i18n';
import {
  atomStore,
  configAtom,
  limitCacheSize,
  messageTranslationsAtom,
  translationStateAtom,
} from '@/core/state';
import { detectLanguage } from './detectLanguage';
import { translateText } from './translateText';

/*
 * `messageTranslationsAtom` holds the translations, and `translationStateAtom` the requests that
 * are in flight or have failed. A message can be in both: a new request keeps the previous
 * translation until it succeeds. A translation stays until the user removes it, even if the user
 * chooses another target language. Only this file changes the two atoms.
 */

/** The latest request for each message that is being translated. Older requests are ignored. */
const latestRequests = new Map<string, symbol>();

const omitKey = <Value>(map: Record<string, Value>, key: string): Record<string, Value> => {
  const { [key]: _, ...others } = map;
  return others;
};

const setRequestState = (messageId: string, state: 'loading' | 'error'): void =>
  atomStore.set(translationStateAtom, (states) => ({ ...states, [messageId]: state }));

/** Removes the request and its state. If the request is still in flight, its result is ignored. */
function removeRequest(messageId: string): void {
  latestRequests.delete(messageId);
  atomStore.set(translationStateAtom, (states) => omitKey(states, messageId));
}

const storeTranslation = (messageId: string, text: string): void =>
  atomStore.set(messageTranslationsAtom, (translations) =>
    // Move the message to the end of the map: when the cache is full, its first entries are
    // deleted.
    limitCacheSize({ ...omitKey(translations, messageId), [messageId]: text }),
  );

/**
 * Returns the language from the translation settings. By default, this is the language of the app.
 */
export const getTranslationLanguage = (): string =>
  atomStore.get(configAtom).translateLanguage || getAppLanguage();

/**
 * Stores a text as the translation of a message. If the message is already in the user's language,
 * call this with the message's own text instead of calling `executeTranslate`.
 */
export function setDirectTranslation(messageId: string, text: string): void {
  removeRequest(messageId);
  storeTranslation(messageId, text);
}

export function clearTranslation(messageId: string): void {
  removeRequest(messageId);
  atomStore.set(messageTranslationsAtom, (translations) => omitKey(translations, messageId));
}

/**
 * Requests the translation of a message and stores it. The progress and the result are shared, so
 * each row that shows the message displays them. Never rejects.
 */
export async function executeTranslate(
  messageId: string,
  text: string,
  targetLang: string,
): Promise<void> {
  const signal = getSessionSignal();
  const request = Symbol(messageId);
  latestRequests.set(messageId, request);
  setRequestState(messageId, 'loading');
  const sourceLang = detectLanguage(text) ?? undefined;
  // Ignore errors: the API client has already shown an error, and the message has a retry button.
  const translation = await translateText({ text, sourceLang, targetLang }).catch(() => undefined);
  const isLatest = latestRequests.get(messageId) === request;
  if (!isLatest) return;
  removeRequest(messageId);
  if (signal.aborted) return;
  if (translation) storeTranslation(messageId, translation.translatedText);
  else setRequestState(messageId, 'error');
}
