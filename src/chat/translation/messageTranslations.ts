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
 * until it succeeds.
 */

type TranslationState = 'loading' | 'error';

const omitKey = <Value>(map: Record<string, Value>, key: string): Record<string, Value> => {
  const { [key]: _, ...others } = map;
  return others;
};

const setTranslationState = (messageId: string, state: TranslationState): void =>
  atomStore.set(translationStateAtom, (states) => ({ ...states, [messageId]: state }));

/**
 * Maps message ids to the latest request for each message. Results of older requests are discarded.
 */
const latestTranslationRequests = new Map<string, symbol>();

/** Ends the loading or error state of a message. If a request is in flight, discards its result. */
function endTranslationRequest(messageId: string): void {
  latestTranslationRequests.delete(messageId);
  atomStore.set(translationStateAtom, (states) => omitKey(states, messageId));
}

const storeTranslation = (messageId: string, text: string): void =>
  atomStore.set(messageTranslationsAtom, (translations) =>
    // Move the message to the end of the map: when the cache is full, its first entries are
    // deleted.
    limitCacheSize({ ...omitKey(translations, messageId), [messageId]: text }),
  );

/**
 * Uses the text of a message as its translation, because the message is already in the user's
 * language.
 */
export function setDirectTranslation(messageId: string, text: string): void {
  endTranslationRequest(messageId);
  storeTranslation(messageId, text);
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
  setTranslationState(messageId, 'loading');
  const sourceLang = detectLanguage(text) ?? undefined;
  // Ignore errors: the API client has already shown an error, and the message has a retry button.
  const translation = await translateText({ text, sourceLang, targetLang }).catch(() => undefined);
  if (latestTranslationRequests.get(messageId) !== request) return;
  endTranslationRequest(messageId);
  if (signal.aborted) return;
  if (translation) storeTranslation(messageId, translation.translatedText);
  else setTranslationState(messageId, 'error');
}
