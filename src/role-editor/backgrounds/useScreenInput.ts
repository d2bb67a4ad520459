import type { PrimitiveAtom } from 'jotai';
import { useEffect, useState } from 'react';
import { atomStore } from '@/core/state';
import { goBackOrToTabs } from '@/ui/kit';

/**
 * Returns the value that the previous screen has stored in `inputAtom` for this screen. Clears the
 * atom, so that each value opens only one screen. If there is no value, for example after a reload
 * in the browser, returns null and leaves the screen.
 */
export function useScreenInput<Input>(inputAtom: PrimitiveAtom<Input | null>): Input | null {
  const [input] = useState(() => atomStore.get(inputAtom));
  useEffect(() => {
    atomStore.set(inputAtom, null);
    if (input === null) goBackOrToTabs();
  }, [inputAtom, input]);
  return input;
}
