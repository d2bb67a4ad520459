import type { LocalMessage } from '@/model';
import { autoTranslate, type AutoTranslateOptions } from './autoTranslate';
import { useCoreTranslate } from './useCoreTranslate';

/**
 * Returns `autoTranslate` and the state of each translation. Components that do not show this state
 * should call `autoTranslate` directly.
 */
export function useAutoTranslate(options?: AutoTranslateOptions) {
  const { states } = useCoreTranslate();
  return {
    handleAutoTranslate: (message: LocalMessage) => autoTranslate(message, options),
    isLoading: (messageId: string): boolean => states[messageId] === 'loading',
    hasError: (messageId: string): boolean => states[messageId] === 'error',
  };
}
