import { usePathname } from 'expo-router';
import { atom } from 'jotai';
import { useLayoutEffect } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { copilotHasShownAtom, isSignupAtom, store, useAtomValue } from '@/core/state';
import { useHeaderPosition } from '../useHeaderPosition';

/** Routes where the newest content is at the bottom, so toasts must not cover it. */
const ROUTES_WITH_TOASTS_AT_TOP = new Set(['/chat', '/chat/group']);

/** Height of the tab bar, or of the button at the bottom of many screens. */
const DEFAULT_BOTTOM_OFFSET = 96;

const GAP = 8;

/** Height of the guide's text, which new users see below the header of their first chat. */
const GUIDE_HEIGHT = 80;

/** Heights of the components that toasts must not cover. The last one counts. */
const bottomOffsetsAtom = atom<readonly number[]>([]);

/**
 * Keeps toasts above a component at the bottom of the screen. Needed if it is higher than a button.
 */
export function useToastBottomOffset(height: number): void {
  // Set before the first paint, so that no toast appears below the component.
  useLayoutEffect(() => {
    if (height === 0) return undefined;
    store.set(bottomOffsetsAtom, (offsets) => [...offsets, height]);
    return () =>
      store.set(bottomOffsetsAtom, (offsets) => offsets.toSpliced(offsets.indexOf(height), 1));
  }, [height]);
}

/** Height for an open bottom sheet. Toasts then appear at the top of the screen. */
export const SHEET_BOTTOM_OFFSET = Infinity;

/**
 * Returns the position of toasts: below the header in chats, at the top in modals and above sheets,
 * and near the bottom elsewhere.
 */
export function useToastPosition(isInModal: boolean): { top: number } | { bottom: number } {
  const { top, bottom: headerEnd } = useHeaderPosition();
  const { bottom } = useSafeAreaInsets();
  const pathname = usePathname();
  const bottomOffset = useAtomValue(bottomOffsetsAtom).at(-1);
  const isNewUser = useAtomValue(isSignupAtom);
  const hasSeenGuide = useAtomValue(copilotHasShownAtom).editContact;
  if (isInModal || bottomOffset === SHEET_BOTTOM_OFFSET) return { top };
  if (ROUTES_WITH_TOASTS_AT_TOP.has(pathname)) {
    const isGuideVisible = isNewUser && !hasSeenGuide && pathname === '/chat';
    return { top: headerEnd + GAP + (isGuideVisible ? GUIDE_HEIGHT : 0) };
  }
  return { bottom: (bottomOffset ?? bottom + DEFAULT_BOTTOM_OFFSET) + GAP };
}
