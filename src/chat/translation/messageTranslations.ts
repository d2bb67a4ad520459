import { getSessionGeneration } from '@/core/events';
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

export function clearTranslation(messageId: string): void {
  store.set(messageTranslationsAtom, (translations) => without(translations, messageId));
  clearState(messageId);
}

/** Translates a message for every screen that shows it. A failure is noted there too. */
export async function executeTranslate(
  messageId: string,
  text: string,
  targetLang: string,
): Promise<void> {
  const session = getSessionGeneration();
  setState(messageId, 'loading');
  try {
    const sourceLang = detectLanguage(text) ?? undefined;
    const { translatedText } = await translateText({ text, sourceLang, targetLang });
    if (session !== getSessionGeneration()) return;
    setDirectTranslation(messageId, translatedText);
    clearState(messageId);
  } catch {
    // The API client has said why; the message offers to try again.
    if (session === getSessionGeneration()) setState(messageId, 'error');
  }
}
