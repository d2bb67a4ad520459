import { useEffect, useMemo } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { useAnimatedStyle, useDerivedValue, useSharedValue } from 'react-native-reanimated';

/** The scroll distance over which the header fades, in points. Short headers fade faster. */
const FADE_DISTANCE = 72;
/** The height of the header's visible part when the fade ends, in points. */
const FADE_END_DISTANCE = 24;
/** The fade never ends before this scroll offset, in points, even if the header is short. */
const MIN_FADE_END_SCROLL_OFFSET = 48;

/**
 * Returns the progress of the fade, from 0 to 1. Returns 0 until the height of the header is known.
 */
function getFadeProgress(offset: number, headerHeight: number): number {
  'worklet';
  if (headerHeight === 0) return 0;
  const end = Math.max(headerHeight - FADE_END_DISTANCE, MIN_FADE_END_SCROLL_OFFSET);
  const start = Math.max(end - FADE_DISTANCE, 0);
  return Math.min(1, Math.max(0, (offset - start) / Math.max(end - start, 1)));
}

/**
 * Fades out the background image and fades in the small avatar while the user scrolls the page.
 * `hasScrollableList` is false while the page shows no list, for example while it is loading.
 */
export function useHeaderFade(hasScrollableList: boolean) {
  const offset = useSharedValue(0);
  const headerHeight = useSharedValue(0);
  const fadeProgress = useDerivedValue(() => getFadeProgress(offset.get(), headerHeight.get()));
  const topBgStyle = useAnimatedStyle(() => ({ opacity: 1 - fadeProgress.get() }));
  const stickyAvatarStyle = useAnimatedStyle(() => ({ opacity: fadeProgress.get() }));

  const setters = useMemo(
    () => ({
      setScrollOffset: (y: number) => offset.set(y),
      measureHeader: ({ nativeEvent }: LayoutChangeEvent) => {
        const height = Math.ceil(nativeEvent.layout.height);
        if (height > 0) headerHeight.set(height);
      },
    }),
    [offset, headerHeight],
  );

  // While there is no list, nothing reports the scroll offset. Reset the offset, so that the header
  // does not stay faded.
  useEffect(() => {
    if (!hasScrollableList) offset.set(0);
  }, [hasScrollableList, offset]);
  return { topBgStyle, stickyAvatarStyle, ...setters };
}
