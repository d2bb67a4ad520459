import { useCallback } from 'react';
import { configAtom, messageTranslationsAtom, store, translationStateAtom } from '@/core/state';
import type { LocalMessage } from '@/model';
import { detectLanguage } from './detectLanguage';
import { extractTextToTranslate } from './extractTextToTranslate';
import { executeTranslate } from './messageTranslations';
import { useCoreTranslate } from './useCoreTranslate';

export interface AutoTranslateOptions {
  /** What the role writes in. */
  roleLanguage?: string;
  /** Looks at each text instead, where several roles speak. */
  detectSourceLanguage?: boolean;
}

/** Translates what a role has just said, when the user wants that and reads another language. */
export function autoTranslate(
  { id, role, content }: Pick<LocalMessage, 'id' | 'role' | 'content'>,
  { roleLanguage = 'zh-TW', detectSourceLanguage = false }: AutoTranslateOptions = {},
): void {
  const { autoTranslate: isWanted, translateLanguage } = store.get(configAtom);
  if (!isWanted || !translateLanguage || role !== 'assistant') return;
  const text = extractTextToTranslate(content);
  if (!text) return;
  const isKnown = id in store.get(messageTranslationsAtom);
  if (isKnown || store.get(translationStateAtom)[id] === 'loading') return;
  const source = detectSourceLanguage ? detectLanguage(text) : roleLanguage;
  if (source !== translateLanguage) void executeTranslate(id, text, translateLanguage);
}

export function useAutoTranslate({
  roleLanguage,
  detectSourceLanguage,
}: AutoTranslateOptions = {}) {
  const { states } = useCoreTranslate();
  return {
    handleAutoTranslate: useCallback(
      (message: LocalMessage) => autoTranslate(message, { roleLanguage, detectSourceLanguage }),
      [roleLanguage, detectSourceLanguage],
    ),
    isLoading: (messageId: string): boolean => states[messageId] === 'loading',
    hasError: (messageId: string): boolean => states[messageId] === 'error',
  };
}
