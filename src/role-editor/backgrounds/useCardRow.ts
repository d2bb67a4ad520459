import { useLayoutEffect, useRef, useState } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent, ScrollView } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';

/** Which card of the row stands in the middle, and how to bring another one there. */
export function useCardRow(count: number, step: number) {
  const scroller = useRef<ScrollView>(null);
  const isStill = useReducedMotion();
  const [position, setPosition] = useState(0);

  const goTo = (card: number, animated: boolean) =>
    scroller.current?.scrollTo({ x: card * step, animated });

  const latest = useRef(position);
  useLayoutEffect(() => {
    latest.current = position;
  });
  // The cards have another width when the window does.
  useLayoutEffect(() => {
    scroller.current?.scrollTo({ x: latest.current * step, animated: false });
  }, [step]);

  return {
    scroller,
    position: Math.min(position, count - 1),
    onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
      const card = Math.round(nativeEvent.contentOffset.x / step);
      setPosition(Math.max(0, Math.min(card, count - 1)));
    },
    /** Waits a moment: the card may only just have come into the row. */
    show: (card: number) =>
      requestAnimationFrame(() => {
        goTo(card, !isStill);
        setPosition(card);
      }),
  };
}
