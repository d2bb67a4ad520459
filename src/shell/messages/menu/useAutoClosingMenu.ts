import { useEffect, useEffectEvent, useRef, useState, type RefObject } from 'react';
import { AccessibilityInfo, type View } from 'react-native';
import {
  Easing,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { isWeb } from '@/platform/device';
import { useScreenTaskStarter } from '@/ui/kit';

const MENU_OPENING_ANIMATION_MS = 120;
const MENU_CLOSING_ANIMATION_MS = 90;
/** How often the app checks whether it can close the menu. */
const AUTO_CLOSE_INTERVAL_MS = 3000;

/**
 * Returns whether the user controls the menu with a keyboard or a screen reader. The menu stays
 * open for these users, because they need more time.
 */
async function isUsedWithKeyboardOrScreenReader(menu: View | null): Promise<boolean> {
  if (!isWeb) return AccessibilityInfo.isScreenReaderEnabled();
  // Only browsers reach this line, and `menu` is a DOM element there.
  const element = menu as unknown as HTMLElement | null;
  return Boolean(element?.querySelector(':focus-visible'));
}

/**
 * Animates a menu, and closes the menu after three seconds, or later if the user controls the menu
 * with a keyboard or a screen reader. Render the menu while `shouldRender` is true, which includes
 * the closing animation.
 */
export function useAutoClosingMenu(visible: boolean, onClose: () => void) {
  const menuRef = useCloseMenuAfterDelay(visible, onClose);
  const { shouldRender, animatedStyle } = useMenuAnimation(visible);
  return { menuRef, shouldRender, animatedStyle };
}

/**
 * Calls `onClose` after the delay, or later if the user controls the menu with a keyboard or a
 * screen reader. Attach the returned ref to the menu, so that this hook can check the keyboard
 * focus.
 */
function useCloseMenuAfterDelay(visible: boolean, onClose: () => void): RefObject<View | null> {
  const menuRef = useRef<View>(null);
  const beginTask = useScreenTaskStarter();
  const closeUnlessAssisted = useEffectEvent(async () => {
    const { isStillCurrent } = beginTask();
    const isInUse = await isUsedWithKeyboardOrScreenReader(menuRef.current);
    if (!isInUse && isStillCurrent()) onClose();
  });
  useEffect(() => {
    if (!visible) return undefined;
    // Check repeatedly, because the menu stays open while the user controls it with a keyboard or a
    // screen reader.
    const timer = setInterval(() => void closeUnlessAssisted(), AUTO_CLOSE_INTERVAL_MS);
    return () => clearInterval(timer);
  }, [visible]);
  return menuRef;
}

function useMenuAnimation(visible: boolean) {
  const progress = useSharedValue(0);
  const [shouldRender, setShouldRender] = useState(visible);
  if (visible && !shouldRender) setShouldRender(true);

  useEffect(() => {
    const duration = visible ? MENU_OPENING_ANIMATION_MS : MENU_CLOSING_ANIMATION_MS;
    progress.set(withTiming(Number(visible), { duration, easing: Easing.out(Easing.cubic) }));
    if (visible) return undefined;
    const timer = setTimeout(() => setShouldRender(false), MENU_CLOSING_ANIMATION_MS);
    return () => clearTimeout(timer);
  }, [visible, progress]);

  const animatedStyle = useAnimatedStyle(() => ({
    opacity: progress.get(),
    transform: [
      { translateY: interpolate(progress.get(), [0, 1], [-6, 0]) },
      { scale: interpolate(progress.get(), [0, 1], [0.96, 1]) },
    ],
  }));
  return { shouldRender, animatedStyle };
}
