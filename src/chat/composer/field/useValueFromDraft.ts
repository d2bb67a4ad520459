import type { PrimitiveAtom } from 'jotai';
import { selectAtom } from 'jotai/utils';
import { useAtomValue } from '@/core/state';

/**
 * Returns a value that `select` computes from the draft. The component re-renders only when that
 * value changes, not for each keystroke. `select` must be the same function in each render.
 */
export const useValueFromDraft = <Value>(
  draftAtom: PrimitiveAtom<string>,
  select: (text: string) => Value,
): Value => useAtomValue(selectAtom(draftAtom, select));
