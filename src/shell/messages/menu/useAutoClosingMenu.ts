import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { AccessibilityInfo, type View } from 'react-native';
import {
  Easing,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { isWeb } from '@/platform/device';
import { useScreenTask } from '@/ui/kit';

const OPEN_DURATION_MS = 120;
const CLOSE_DURATION_MS = 90;
/** The menu closes if the user has not used it for this time. */
const IDLE_TIMEOUT_MS = 3000;

/**
 * Returns whether the user controls the menu with a keyboard or a screen reader, which takes longer
 * than the idle timeout.
 */
async function isUsedWithKeyboardOrScreenReader(menu: View | null): Promise<boolean> {
  if (!isWeb) return AccessibilityInfo.isScreenReaderEnabled();
  // In browsers, the ref of a view is its DOM element.
  const element = menu as unknown as HTMLElement | null;
  return Boolean(element?.querySelector(':focus-visible'));
}

/**
 * Animates a menu, and closes the menu after three seconds without use. `isMounted` stays true
 * until the closing animation has ended.
 */
export function useAutoClosingMenu(visible: boolean, onClose: () => void) {
  const menuRef = useRef<View>(null);
  const progress = useSharedValue(0);
  const [isMounted, setIsMounted] = useState(visible);
  if (visible && !isMounted) setIsMounted(true);

  const beginTask = useScreenTask();
  const closeIfIdle = useEffectEvent(async () => {
    const { isStillCurrent } = beginTask();
    const isInUse = await isUsedWithKeyboardOrScreenReader(menuRef.current);
    if (!isInUse && isStillCurrent()) onClose();
  });
  useEffect(() => {
    const duration = visible ? OPEN_DURATION_MS : CLOSE_DURATION_MS;
    progress.set(withTiming(Number(visible), { duration, easing: Easing.out(Easing.cubic) }));
    if (visible) {
      const timer = setInterval(() => void closeIfIdle(), IDLE_TIMEOUT_MS);
      return () => clearInterval(timer);
    }
    const timer = setTimeout(() => setIsMounted(false), CLOSE_DURATION_MS);
    return () => clearTimeout(timer);
  }, [visible, progress]);

  const animatedStyle = useAnimatedStyle(() => ({
    opacity: progress.get(),
    transform: [
      { translateY: interpolate(progress.get(), [0, 1], [-6, 0]) },
      { scale: interpolate(progress.get(), [0, 1], [0.96, 1]) },
    ],
  }));
  return { menuRef, isMounted, animatedStyle };
}
