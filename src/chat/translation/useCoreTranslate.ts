import { translationStateAtom, useAtomValue } from '@/core/state';
import { clearTranslation, executeTranslate, setDirectTranslation } from './messageTranslations';

/** Translations of messages, shared by all screens. */
export function useCoreTranslate() {
  const states = useAtomValue(translationStateAtom);
  return { executeTranslate, clearTranslation, setDirectTranslation, states };
}
