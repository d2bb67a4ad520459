import { usePathname } from 'expo-router';
import { atom } from 'jotai';
import { useLayoutEffect } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { copilotHasShownAtom, isSignupAtom, store, useAtomValue } from '@/core/state';
import { useHeaderPlace } from '../headerPlace';

/** Here the newest words stand at the lower end. */
const READ_AT_THE_END = new Set(['/chat', '/chat/group']);

/** Clear of the tab bar, and of the button at the foot of many screens. */
const USUAL_FOOT = 96;

const GAP = 8;

/** The guide over a new user's first chat has its words below the header. */
const GUIDE_HEIGHT = 80;

/** The heights of what stands at the foot now, the newest last. */
const feetAtom = atom<readonly number[]>([]);

/** Keeps toasts above what stands at the foot of a screen and is higher than a button: its height. */
export function useToastFoot(height: number): void {
  // Before the screen is painted: a toast that waits for it must not lie there first.
  useLayoutEffect(() => {
    if (height === 0) return undefined;
    store.set(feetAtom, (feet) => [...feet, height]);
    return () => store.set(feetAtom, (feet) => feet.toSpliced(feet.indexOf(height), 1));
  }, [height]);
}

/** An open sheet, whose fields and buttons stand where toasts usually do. */
export const SHEET_FOOT = Infinity;

/** Where nothing is being read: below the header of a chat or over a dialog, else near the foot. */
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
