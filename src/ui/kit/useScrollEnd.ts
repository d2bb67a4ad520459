import { useEffect, useRef } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent, ScrollViewProps } from 'react-native';
import { isWeb } from '@/platform/device';
import { useStableCallbacks } from './useStableCallbacks';

type ScrollOffset = NativeScrollEvent['contentOffset'];

/**
 * Delay after the last scroll event. If no other scroll event arrives within this time, scrolling
 * has ended.
 */
const SCROLL_END_DELAY_MS = 100;

/**
 * Calls `onScrollEnd` when a view has stopped scrolling. Spread the returned props onto this view,
 * and do not set the same events again, because only the last handler would be called. Uses a
 * timer, because React Native does not report the end of scrolling in browsers, and may report it
 * twice on phones.
 */
export function useScrollEnd(onScrollEnd: (offset: ScrollOffset) => void): ScrollViewProps {
  const { reportScrollEnd } = useStableCallbacks({ reportScrollEnd: onScrollEnd });
  /**
   * The latest scroll position that has not been passed to `onScrollEnd` yet. Undefined if the view
   * has not moved since the last call, so a touch without scrolling does not call `onScrollEnd`.
   */
  const unreportedOffset = useRef<ScrollOffset>(undefined);
  const isTouched = useRef(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  /**
   * Reports the scroll position once the view stands still: no finger touches it, and no scroll
   * event has arrived for a short time.
   */
  const reportWhenStill = () => {
    clearTimeout(timer.current);
    if (isTouched.current || !unreportedOffset.current) return;
    timer.current = setTimeout(() => {
      const offset = unreportedOffset.current;
      unreportedOffset.current = undefined;
      if (offset) reportScrollEnd(offset);
    }, SCROLL_END_DELAY_MS);
  };
  const handleTouch = () => {
    isTouched.current = true;
    clearTimeout(timer.current);
  };
  const handleRelease = () => {
    isTouched.current = false;
    reportWhenStill();
  };

  const touchProps = isWeb
    ? { onTouchStart: handleTouch, onTouchEnd: handleRelease, onTouchCancel: handleRelease }
    : { onScrollBeginDrag: handleTouch, onScrollEndDrag: handleRelease };
  return {
    scrollEventThrottle: 16,
    onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
      unreportedOffset.current = nativeEvent.contentOffset;
      reportWhenStill();
    },
    ...touchProps,
  };
}
