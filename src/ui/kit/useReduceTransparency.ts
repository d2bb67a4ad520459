import { useSyncExternalStore } from 'react';
import { AccessibilityInfo } from 'react-native';
import { isIos } from '@/core/app';

let reduced = false;
const listeners = new Set<() => void>();

function update(next: boolean) {
  reduced = next;
  listeners.forEach((notify) => notify());
}

// Only iOS has the setting, and one question to the system serves every glass surface.
if (isIos) {
  void AccessibilityInfo.isReduceTransparencyEnabled().then(update);
  AccessibilityInfo.addEventListener('reduceTransparencyChanged', update);
}

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** Whether the user asked the system for surfaces that nothing shines through. */
export const useReduceTransparency = (): boolean => useSyncExternalStore(subscribe, () => reduced);
