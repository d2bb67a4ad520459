import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent, ScrollView } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';

/** Keeps track of the centred card in a horizontal list, and scrolls to other cards. */
export function useCentredCard(cardCount: number, distanceBetweenCards: number) {
  const scroller = useRef<ScrollView>(null);
  const hasReducedMotion = useReducedMotion();
  const [position, setPosition] = useState(0);

  const scrollToCurrentCard = useEffectEvent(() =>
    scroller.current?.scrollTo({ x: position * distanceBetweenCards, animated: false }),
  );
  // The width of the cards changes, for example, when the user rotates the phone. Scroll so that
  // the current card stays centred.
  useLayoutEffect(() => {
    scrollToCurrentCard();
  }, [distanceBetweenCards]);

  return {
    /** The index of the centred card. */
    position: Math.min(position, cardCount - 1),
    /** Scrolls to a card in the next frame, so that a card that was just added is laid out. */
    scrollToCard: (card: number): void => {
      requestAnimationFrame(() => {
        scroller.current?.scrollTo({ x: card * distanceBetweenCards, animated: !hasReducedMotion });
        setPosition(card);
      });
    },
    scrollViewProps: {
      ref: scroller,
      onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
        const card = Math.round(nativeEvent.contentOffset.x / distanceBetweenCards);
        setPosition(Math.max(0, Math.min(card, cardCount - 1)));
      },
    },
  };
}
