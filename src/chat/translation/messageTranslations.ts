import { getSessionSignal } from '@/core/events';
import { limitCacheSize, messageTranslationsAtom, store, translationStateAtom } from '@/core/state';
import { detectLanguage } from './detectLanguage';
import { translateText } from './translateText';

type TranslationState = 'loading' | 'error';

const omitKey = <Value>(map: Record<string, Value>, key: string): Record<string, Value> => {
  const { [key]: _, ...others } = map;
  return others;
};

const setTranslationState = (messageId: string, state: TranslationState): void =>
  store.set(translationStateAtom, (states) => ({ ...states, [messageId]: state }));

const clearTranslationState = (messageId: string): void =>
  store.set(translationStateAtom, (states) => omitKey(states, messageId));

/** Stores a translation that the app already has, so that no request is needed. */
export const setDirectTranslation = (messageId: string, text: string): void =>
  store.set(messageTranslationsAtom, (translations) =>
    // Moves the message to the end of the map, since the first entries are dropped when the cache
    // is full.
    limitCacheSize({ ...omitKey(translations, messageId), [messageId]: text }),
  );

/**
 * The latest request for each message, by the message's id. The results of older requests are
 * dropped.
 */
const latestRequests = new Map<string, symbol>();

/** Removes a message's translation. If a request is running, drops its result. */
export function clearTranslation(messageId: string): void {
  latestRequests.delete(messageId);
  store.set(messageTranslationsAtom, (translations) => omitKey(translations, messageId));
  clearTranslationState(messageId);
}

/**
 * Translates a message. All rows that show the message also show the progress, and then the
 * translation or an error. Never rejects.
 */
export async function executeTranslate(
  messageId: string,
  text: string,
  targetLang: string,
): Promise<void> {
  const signal = getSessionSignal();
  const request = Symbol(messageId);
  latestRequests.set(messageId, request);
  setTranslationState(messageId, 'loading');
  const sourceLang = detectLanguage(text) ?? undefined;
  // No need to handle the error: the API client has shown it, and the message offers to try again.
  const translation = await translateText({ text, sourceLang, targetLang }).catch(() => undefined);
  if (latestRequests.get(messageId) !== request) return;
  latestRequests.delete(messageId);
  clearTranslationState(messageId);
  if (signal.aborted) return;
  if (translation) setDirectTranslation(messageId, translation.translatedText);
  else setTranslationState(messageId, 'error');
}
