import { atom, type Atom } from 'jotai';
import { useMemo } from 'react';
import { messageTranslationsAtom, translationStateAtom, useAtomValue } from '@/core/state';
import { isSameLanguage } from '../../translation';
import {
  clearTranslation,
  executeTranslate,
  getTranslationLanguage,
  setDirectTranslation,
} from '../../translation/messageTranslations';

export interface MessageTranslation {
  translatedText?: string;
  isTranslated: boolean;
  loading: boolean;
  error: boolean;
}

interface TranslationControls {
  onTranslate: () => void;
  onUnTranslate: () => void;
}

/**
 * Returns the value of one message from an atom that maps message ids to values. Re-renders only if
 * this value changes.
 */
function useAtomValueByMessageId<Value>(
  valuesAtom: Atom<Record<string, Value>>,
  messageId: string,
): Value | undefined {
  const valueAtom = useMemo(
    () => atom((get) => get(valuesAtom)[messageId]),
    [valuesAtom, messageId],
  );
  return useAtomValue(valueAtom);
}

function translate(messageId: string, text?: string): void {
  if (!text) return;
  const targetLanguage = getTranslationLanguage();
  if (isSameLanguage(text, targetLanguage)) setDirectTranslation(messageId, text);
  else void executeTranslate(messageId, text, targetLanguage);
}

/** Returns the translation of a message, with functions that request and remove the translation. */
export function useTranslate(
  messageId: string,
  text?: string,
): MessageTranslation & TranslationControls {
  const translatedText = useAtomValueByMessageId(messageTranslationsAtom, messageId);
  const requestState = useAtomValueByMessageId(translationStateAtom, messageId);
  return {
    translatedText,
    isTranslated: Boolean(translatedText),
    loading: requestState === 'loading',
    error: requestState === 'error',
    onTranslate: () => translate(messageId, text),
    onUnTranslate: () => clearTranslation(messageId),
  };
}
