import { getSessionSignal } from '@/core/events';
import { limitCacheSize, messageTranslationsAtom, store, translationStateAtom } from '@/core/state';
import { detectLanguage } from './detectLanguage';
import { translateText } from './translateText';

type TranslationState = 'loading' | 'error';

const without = <Value>(map: Record<string, Value>, id: string): Record<string, Value> => {
  const { [id]: _, ...others } = map;
  return others;
};

const setState = (messageId: string, state: TranslationState): void =>
  store.set(translationStateAtom, (states) => ({ ...states, [messageId]: state }));

const clearState = (messageId: string): void =>
  store.set(translationStateAtom, (states) => without(states, messageId));

/** Shows these words as the translation of a message, without asking anybody. */
export const setDirectTranslation = (messageId: string, text: string): void =>
  store.set(messageTranslationsAtom, (translations) =>
    // Written anew, so that it is one of the last to be forgotten.
    limitCacheSize({ ...without(translations, messageId), [messageId]: text }),
  );

/** The last request for each message. What comes of any other is dropped. */
const requests = new Map<string, object>();

/** Also calls off a translation that is under way. */
export function clearTranslation(messageId: string): void {
  requests.delete(messageId);
  store.set(messageTranslationsAtom, (translations) => without(translations, messageId));
  clearState(messageId);
}

/** Translates a message for every screen that shows it. A failure is noted there too. */
export async function executeTranslate(
  messageId: string,
  text: string,
  targetLang: string,
): Promise<void> {
  const signal = getSessionSignal();
  const request = {};
  requests.set(messageId, request);
  setState(messageId, 'loading');
  const sourceLang = detectLanguage(text) ?? undefined;
  // The API client has said why it failed; the message offers to try again.
  const translation = await translateText({ text, sourceLang, targetLang }).catch(() => undefined);
  if (requests.get(messageId) !== request) return;
  requests.delete(messageId);
  clearState(messageId);
  if (signal.aborted) return;
  if (translation) setDirectTranslation(messageId, translation.translatedText);
  else setState(messageId, 'error');
}
