import { useMemo } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { useAnimatedStyle, useDerivedValue, useSharedValue } from 'react-native-reanimated';

/** The fading takes so long a way, and ends a little before the card is gone. */
const WAY = 72;
const REST = 24;

/** How far the profile card has gone, from 0 to 1. Before it is measured, nothing fades. */
function getFadeProgress(offset: number, headerHeight: number): number {
  'worklet';
  if (headerHeight === 0) return 0;
  const end = Math.max(headerHeight - REST, 48);
  const start = Math.max(end - WAY, 0);
  return Math.min(1, Math.max(0, (offset - start) / Math.max(end - start, 1)));
}

/** While the profile card scrolls away, the page's picture gives way to a small avatar. */
export function useHeaderFade() {
  const offset = useSharedValue(0);
  const headerHeight = useSharedValue(0);
  const topBgOpacity = useDerivedValue(() => 1 - getFadeProgress(offset.get(), headerHeight.get()));
  const stickyAvatarOpacity = useDerivedValue(() =>
    getFadeProgress(offset.get(), headerHeight.get()),
  );
  const topBgStyle = useAnimatedStyle(() => ({ opacity: topBgOpacity.get() }));
  const stickyAvatarStyle = useAnimatedStyle(() => ({ opacity: stickyAvatarOpacity.get() }));

  const moves = useMemo(
    () => ({
      scrollTo: (y: number) => offset.set(y),
      measureHeader: ({ nativeEvent }: LayoutChangeEvent) => {
        const height = Math.ceil(nativeEvent.layout.height);
        if (height > 0) headerHeight.set(height);
      },
    }),
    [offset, headerHeight],
  );
  return { topBgStyle, stickyAvatarStyle, ...moves };
}
