import { getSessionSignal } from '@/core/events';
import {
  atomStore,
  limitCacheSize,
  messageTranslationsAtom,
  translationStateAtom,
} from '@/core/state';
import { detectLanguage } from './detectLanguage';
import { translateText } from './translateText';

/*
 * `messageTranslationsAtom` holds the translations, and `translationStateAtom` the requests that are
 * in flight or have failed. A message can be in both: a new request keeps the previous translation
 * until it succeeds. A translation stays until the user removes it, even if the user chooses another
 * target language for new translations. Only this file changes the two atoms.
 */

const omitKey = <Value>(map: Record<string, Value>, key: string): Record<string, Value> => {
  const { [key]: _, ...others } = map;
  return others;
};

/**
 * Maps the id of each message that is being translated to its latest request. The results of older
 * requests are discarded.
 */
const latestTranslationRequests = new Map<string, symbol>();

/**
 * Removes the loading or error state of a message. If `error` is given, sets the error state
 * instead. If a request is still in flight, its result will be discarded.
 */
function endTranslationRequest(messageId: string, error?: 'error'): void {
  latestTranslationRequests.delete(messageId);
  atomStore.set(translationStateAtom, (states) => {
    const otherStates = omitKey(states, messageId);
    return error ? { ...otherStates, [messageId]: error } : otherStates;
  });
}

/**
 * Stores a text as the translation of a message. If the message is already in the user's language,
 * call this with the message's own text instead of calling `executeTranslate`.
 */
export function setDirectTranslation(messageId: string, text: string): void {
  endTranslationRequest(messageId);
  atomStore.set(messageTranslationsAtom, (translations) =>
    // Move the message to the end of the map: when the cache is full, its first entries are
    // deleted.
    limitCacheSize({ ...omitKey(translations, messageId), [messageId]: text }),
  );
}

/** Removes the translation of a message. If a request is in flight, its result is discarded. */
export function clearTranslation(messageId: string): void {
  endTranslationRequest(messageId);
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
  latestTranslationRequests.set(messageId, request);
  atomStore.set(translationStateAtom, (states) => ({ ...states, [messageId]: 'loading' }));
  const sourceLang = detectLanguage(text) ?? undefined;
  // Ignore errors: the API client has already shown an error, and the message has a retry button.
  const translation = await translateText({ text, sourceLang, targetLang }).catch(() => undefined);
  const isLatest = latestTranslationRequests.get(messageId) === request;
  if (!isLatest) return;
  if (signal.aborted) endTranslationRequest(messageId);
  else if (translation) setDirectTranslation(messageId, translation.translatedText);
  else endTranslationRequest(messageId, 'error');
}
