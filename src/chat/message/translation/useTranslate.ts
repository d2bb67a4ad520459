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

async function translate(messageId: string, text?: string): Promise<void> {
  const { translateLanguage } = store.get(configAtom);
  if (!text || !translateLanguage) return;
  if (isSameLanguage(text, translateLanguage)) setDirectTranslation(messageId, text);
  else await executeTranslate(messageId, text, translateLanguage);
}

/** The translation of one message, and how to get and to forget it. */
export function useTranslate(messageId: string, text?: string) {
  // One message's part, so that the other rows are not drawn again for it.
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
