import { useEffect, useRef } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent, ScrollViewProps } from 'react-native';
import { isWeb } from '@/platform/device';

type ScrollOffset = NativeScrollEvent['contentOffset'];

/** Without a scroll event for so long, nothing moves any more. */
const STILLNESS_MS = 100;

/**
 * Tells where a scroll view, a list or a pager has come to rest. Spread what it returns over the
 * view. Browsers never report the end of a drag or of its momentum, so the stillness itself counts.
 */
export function useScrollRest(onRest: (offset: ScrollOffset) => void): ScrollViewProps {
  const latest = useRef(onRest);
  useEffect(() => {
    latest.current = onRest;
  });
  const motion = useRef<{ offset?: ScrollOffset; isHeld: boolean; timer?: number }>({
    isHeld: false,
  });
  useEffect(() => {
    const { current } = motion;
    return () => clearTimeout(current.timer);
  }, []);

  const wait = () => {
    const { current } = motion;
    clearTimeout(current.timer);
    if (current.isHeld || !current.offset) return;
    current.timer = setTimeout(() => {
      const { offset } = current;
      current.offset = undefined;
      if (offset) latest.current(offset);
    }, STILLNESS_MS) as unknown as number;
  };
  const hold = () => {
    motion.current.isHeld = true;
    clearTimeout(motion.current.timer);
  };
  const release = () => {
    motion.current.isHeld = false;
    wait();
  };

  return {
    scrollEventThrottle: 16,
    onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
      motion.current.offset = nativeEvent.contentOffset;
      wait();
    },
    ...(isWeb
      ? { onTouchStart: hold, onTouchEnd: release, onTouchCancel: release }
      : { onScrollBeginDrag: hold, onScrollEndDrag: release }),
  };
}
