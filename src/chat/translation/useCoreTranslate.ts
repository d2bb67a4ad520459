import { translationStateAtom, useAtomValue } from '@/core/state';
import { clearTranslation, executeTranslate, setDirectTranslation } from './messageTranslations';

/** Returns the functions that translate messages, and the translation state of each message. */
export function useCoreTranslate() {
  const states = useAtomValue(translationStateAtom);
  return { executeTranslate, clearTranslation, setDirectTranslation, states };
}
