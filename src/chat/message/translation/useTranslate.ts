import { atom } from 'jotai';
import { useMemo } from 'react';
import { getDefaultLanguageCode } from '@/core/i18n';
import {
  atomStore,
  configAtom,
  messageTranslationsAtom,
  translationStateAtom,
  useAtomValue,
} from '@/core/state';
import { isSameLanguage } from '../../translation';
import {
  clearTranslation,
  executeTranslate,
  setDirectTranslation,
} from '../../translation/messageTranslations';

export interface MessageTranslation {
  translatedText?: string;
  isTranslated: boolean;
  loading: boolean;
  error: boolean;
}

/**
 * Translates the text into the language from the translation settings. By default, this is the
 * language of the app.
 */
async function translate(messageId: string, text?: string): Promise<void> {
  if (!text) return;
  const targetLanguage = atomStore.get(configAtom).translateLanguage || getDefaultLanguageCode();
  if (isSameLanguage(text, targetLanguage)) setDirectTranslation(messageId, text);
  else await executeTranslate(messageId, text, targetLanguage);
}

/** Returns the translation of a message, with functions that request and remove the translation. */
export function useTranslate(messageId: string, text?: string) {
  // Subscribe only to this message's translation, so that the row does not re-render when other
  // translations change.
  const translation = useMemo(
    () => ({
      text: atom((get) => get(messageTranslationsAtom)[messageId]),
      requestState: atom((get) => get(translationStateAtom)[messageId]),
    }),
    [messageId],
  );
  const translatedText = useAtomValue(translation.text);
  const requestState = useAtomValue(translation.requestState);
  return {
    translatedText,
    isTranslated: Boolean(translatedText),
    loading: requestState === 'loading',
    error: requestState === 'error',
    onTranslate: () => translate(messageId, text),
    onUnTranslate: () => clearTranslation(messageId),
  };
}
