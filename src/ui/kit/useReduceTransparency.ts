import { atom } from 'jotai';
import { AccessibilityInfo } from 'react-native';
import { isIos } from '@/core/app';
import { atomStore, useAtomValue } from '@/core/state';

const isTransparencyReducedAtom = atom(false);

// Only iOS has the setting "Reduce Transparency". Read it once for all components, and keep the
// value up to date.
if (isIos) {
  const update = (isReduced: boolean) => atomStore.set(isTransparencyReducedAtom, isReduced);
  void AccessibilityInfo.isReduceTransparencyEnabled().then(update);
  AccessibilityInfo.addEventListener('reduceTransparencyChanged', update);
}

/**
 * Whether the user has turned on "Reduce Transparency" on an iPhone. Always false on other devices.
 */
export const useReduceTransparency = (): boolean => useAtomValue(isTransparencyReducedAtom);
