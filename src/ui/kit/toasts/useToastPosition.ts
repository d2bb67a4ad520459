import { useIsFocused, usePathname } from 'expo-router';
import { atom } from 'jotai';
import { useLayoutEffect } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { atomStore, copilotHasShownAtom, isSignupAtom, useAtomValue } from '@/core/state';
import { useHeaderPosition } from '../useHeaderPosition';

/**
 * The default distance between toasts and the bottom of the screen, in points. Keeps toasts above
 * the tab bar, and above the button at the bottom of many screens.
 */
const DEFAULT_BOTTOM_OFFSET = 96;

const TOAST_GAP = 8;

/** Routes where the newest content is at the bottom, so toasts must not cover it. */
const CHAT_ROUTES = new Set(['/chat', '/chat/group']);
/**
 * The height of the guide for new users, which is below the chat's header. Toasts appear below the
 * guide.
 */
const NEW_USER_GUIDE_HEIGHT = 80;

/** The number of open sheets that toasts must not cover. */
const openSheetCountAtom = atom(0);

/**
 * The views at the bottom of the screen that toasts must not cover. During a screen transition, the
 * list can contain views of both screens. The last view then belongs to the new screen.
 */
const viewsBelowToastsAtom = atom<readonly { height: number }[]>([]);

/**
 * Keeps toasts above a view at the bottom of the screen. The view's `height` includes the safe
 * area, and is 0 while it is unknown.
 */
export function useMoveToastsAboveBottomView(height: number): void {
  const isFocused = useIsFocused();
  // Use a layout effect, so that no toast is painted over the component.
  useLayoutEffect(() => {
    if (!isFocused || height === 0) return undefined;
    const view = { height };
    atomStore.set(viewsBelowToastsAtom, (views) => [...views, view]);
    return () =>
      atomStore.set(viewsBelowToastsAtom, (views) => views.filter((other) => other !== view));
  }, [isFocused, height]);
}

/** Moves toasts to the top of the screen, so that they do not cover a bottom sheet. */
export function useMoveToastsToTop(isActive: boolean): void {
  useLayoutEffect(() => {
    if (!isActive) return undefined;
    atomStore.set(openSheetCountAtom, (count) => count + 1);
    return () => atomStore.set(openSheetCountAtom, (count) => count - 1);
  }, [isActive]);
}

/** Returns the height of the guide below the chat's header, or 0 if the guide is not needed. */
function useNewUserGuideHeight(pathname: string): number {
  const isNewUser = useAtomValue(isSignupAtom);
  const hasSeenGuide = useAtomValue(copilotHasShownAtom).editContact;
  return pathname === '/chat' && isNewUser && !hasSeenGuide ? NEW_USER_GUIDE_HEIGHT : 0;
}

/**
 * Returns how far below the top of the screen toasts appear in a chat, or undefined on other
 * screens. Uses `pathname` to recognise a chat, because a chat stays mounted while another screen
 * covers it.
 */
function useToastTopInChat(): number | undefined {
  const pathname = usePathname();
  const headerBottom = useHeaderPosition().bottom;
  const guideHeight = useNewUserGuideHeight(pathname);
  return CHAT_ROUTES.has(pathname) ? headerBottom + guideHeight + TOAST_GAP : undefined;
}

/**
 * Returns the position of toasts: at the top of the screen in modals and while a sheet is open,
 * below the header in chats, and near the bottom elsewhere.
 */
export function useToastPosition(isInModal: boolean): { top: number } | { bottom: number } {
  const { top } = useHeaderPosition();
  const { bottom } = useSafeAreaInsets();
  const topInChat = useToastTopInChat();
  const isSheetOpen = useAtomValue(openSheetCountAtom) > 0;
  const bottomView = useAtomValue(viewsBelowToastsAtom).at(-1);
  if (isInModal || isSheetOpen) return { top };
  if (topInChat !== undefined) return { top: topInChat };
  return { bottom: (bottomView?.height ?? bottom + DEFAULT_BOTTOM_OFFSET) + TOAST_GAP };
}
