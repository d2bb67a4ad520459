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
import { useScreenWork } from '@/ui/kit';

const OPENING_MS = 120;
const CLOSING_MS = 90;
const OPEN_MS = 3000;

/** Who goes by keyboard or has the screen read out is not done in three seconds. */
const isTakingTime = async (menu: View | null): Promise<boolean> =>
  isWeb
    ? !!(menu as unknown as HTMLElement | null)?.querySelector(':focus-visible')
    : AccessibilityInfo.isScreenReaderEnabled();

/** A menu that grows out of its button, and closes by itself when nobody uses it. */
export function useFleetingMenu(visible: boolean, onClose: () => void) {
  const menu = useRef<View>(null);
  const progress = useSharedValue(0);
  const [isThere, setIsThere] = useState(visible);
  if (visible && !isThere) setIsThere(true);

  const begin = useScreenWork();
  const closeUnlessUsed = useEffectEvent(async () => {
    const { isHere } = begin();
    const isInUse = await isTakingTime(menu.current);
    if (!isInUse && isHere()) onClose();
  });
  useEffect(() => {
    const duration = visible ? OPENING_MS : CLOSING_MS;
    progress.set(withTiming(Number(visible), { duration, easing: Easing.out(Easing.cubic) }));
    if (visible) {
      const timer = setInterval(() => void closeUnlessUsed(), OPEN_MS);
      return () => clearInterval(timer);
    }
    const timer = setTimeout(() => setIsThere(false), CLOSING_MS);
    return () => clearTimeout(timer);
  }, [visible, progress]);

  const motion = useAnimatedStyle(() => ({
    opacity: progress.get(),
    transform: [
      { translateY: interpolate(progress.get(), [0, 1], [-6, 0]) },
      { scale: interpolate(progress.get(), [0, 1], [0.96, 1]) },
    ],
  }));
  return { menu, isThere, motion };
}
