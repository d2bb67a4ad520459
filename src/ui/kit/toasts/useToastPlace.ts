import { usePathname } from 'expo-router';
import { atom } from 'jotai';
import { useLayoutEffect } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { copilotHasShownAtom, isSignupAtom, store, useAtomValue } from '@/core/state';
import { useHeaderPlace } from '../headerPlace';

/** Routes where the newest content is at the bottom, so toasts must not cover it. */
const READ_AT_THE_END = new Set(['/chat', '/chat/group']);

/** Height of the tab bar, or of the button at the bottom of many screens. */
const USUAL_FOOT = 96;

const GAP = 8;

/** Height of the guide's text, which new users see below the header of their first chat. */
const GUIDE_HEIGHT = 80;

/** Heights of the components that toasts must not cover. The last one counts. */
const feetAtom = atom<readonly number[]>([]);

/**
 * Keeps toasts above a component at the bottom of the screen. Needed if it is higher than a button.
 */
export function useToastFoot(height: number): void {
  // Set before the first paint, so that no toast appears below the component.
  useLayoutEffect(() => {
    if (height === 0) return undefined;
    store.set(feetAtom, (feet) => [...feet, height]);
    return () => store.set(feetAtom, (feet) => feet.toSpliced(feet.indexOf(height), 1));
  }, [height]);
}

/** Height for an open bottom sheet. Toasts then appear at the top of the screen. */
export const SHEET_FOOT = Infinity;

/**
 * Returns the position of toasts: below the header in chats, at the top in modals and above sheets,
 * and near the bottom elsewhere.
 */
export function useToastPlace(isInModal: boolean): { top: number } | { bottom: number } {
  const { top, bottom: headerEnd } = useHeaderPlace();
  const { bottom } = useSafeAreaInsets();
  const pathname = usePathname();
  const foot = useAtomValue(feetAtom).at(-1);
  const isNew = useAtomValue(isSignupAtom);
  const hasSeenGuide = useAtomValue(copilotHasShownAtom).editContact;
  if (isInModal || foot === SHEET_FOOT) return { top };
  if (READ_AT_THE_END.has(pathname)) {
    const isGuided = isNew && !hasSeenGuide && pathname === '/chat';
    return { top: headerEnd + GAP + (isGuided ? GUIDE_HEIGHT : 0) };
  }
  return { bottom: (foot ?? bottom + USUAL_FOOT) + GAP };
}
