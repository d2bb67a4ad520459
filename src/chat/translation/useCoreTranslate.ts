import { translationStateAtom, useAtomValue } from '@/core/state';
import { clearTranslation, executeTranslate, setDirectTranslation } from './messageTranslations';

export function useCoreTranslate() {
  const states = useAtomValue(translationStateAtom);
  return { executeTranslate, clearTranslation, setDirectTranslation, states };
}
