import type { LocalMessage } from '@/model';
import { autoTranslate, type AutoTranslateOptions } from './autoTranslate';
import { useCoreTranslate } from './useCoreTranslate';

/** For components that also show the state of the translations. Otherwise use `autoTranslate`. */
export function useAutoTranslate(options?: AutoTranslateOptions) {
  const { states } = useCoreTranslate();
  return {
    handleAutoTranslate: (message: LocalMessage) => autoTranslate(message, options),
    isLoading: (messageId: string): boolean => states[messageId] === 'loading',
    hasError: (messageId: string): boolean => states[messageId] === 'error',
  };
}
