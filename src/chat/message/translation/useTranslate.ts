import { atom } from 'jotai';
import { useMemo } from 'react';
import {
  configAtom,
  messageTranslationsAtom,
  store,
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

/** Translates the text into the language that the user has chosen in the settings. */
async function translate(messageId: string, text?: string): Promise<void> {
  const { translateLanguage } = store.get(configAtom);
  if (!text || !translateLanguage) return;
  if (isSameLanguage(text, translateLanguage)) setDirectTranslation(messageId, text);
  else await executeTranslate(messageId, text, translateLanguage);
}

/** Returns the translation of a message, with functions that request and remove the translation. */
export function useTranslate(messageId: string, text?: string) {
  // Subscribe only to this message's translation, so that the row does not re-render when other
  // translations change.
  const translation = useMemo(
    () => ({
      text: atom((get): string | undefined => get(messageTranslationsAtom)[messageId]),
      state: atom((get): string | undefined => get(translationStateAtom)[messageId]),
    }),
    [messageId],
  );
  const translatedText = useAtomValue(translation.text);
  const state = useAtomValue(translation.state);
  return {
    translatedText,
    isTranslated: Boolean(translatedText),
    loading: state === 'loading',
    error: state === 'error',
    onTranslate: () => translate(messageId, text),
    onUnTranslate: () => clearTranslation(messageId),
  };
}
