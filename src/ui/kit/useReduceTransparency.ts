import { atom } from 'jotai';
import { AccessibilityInfo } from 'react-native';
import { isIos } from '@/core/app';
import { store, useAtomValue } from '@/core/state';

const isReducedAtom = atom(false);

// Only iOS has the setting, and one question to the system serves every glass surface.
if (isIos) {
  const update = (isReduced: boolean) => store.set(isReducedAtom, isReduced);
  void AccessibilityInfo.isReduceTransparencyEnabled().then(update);
  AccessibilityInfo.addEventListener('reduceTransparencyChanged', update);
}

/** Whether the user asked the system for surfaces that nothing shines through. */
export const useReduceTransparency = (): boolean => useAtomValue(isReducedAtom);
