import { useEffect, useRef, useState } from 'react';
import type { LayoutChangeEvent, ScrollView, View } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';
import { measureOnScreen } from '@/ui/kit';
import type { Place } from './HighlightOverlay';

/** What stays to be seen above the card. */
const ABOVE = 24;
/** The list needs it to get there. */
const SCROLL_MS = 400;
/** Until it is asked again whether the list still moves. */
const LOOK_AGAIN_MS = 80;

const measure = (view: View | null) =>
  new Promise<Place>((resolve) => {
    if (view) measureOnScreen(view, resolve);
  });

/** Brings one card of a page into view, once, and tells where it stands then. */
export function useHighlight() {
  const pageRef = useRef<View>(null);
  const listRef = useRef<ScrollView>(null);
  const cardRef = useRef<View>(null);
  const isStill = useReducedMotion();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const hasStarted = useRef(false);
  const [place, setPlace] = useState<Place>();
  useEffect(() => () => clearTimeout(timer.current), []);

  async function look(lastY?: number): Promise<void> {
    const [own, around] = await Promise.all([measure(cardRef.current), measure(pageRef.current)]);
    const y = own.y - around.y;
    if (y === lastY) setPlace({ ...own, x: own.x - around.x, y });
    else timer.current = setTimeout(() => void look(y), LOOK_AGAIN_MS);
  }

  return {
    pageRef,
    listRef,
    cardRef,
    /** Nothing before the card stands still, and after `finish`. */
    place,
    finish: () => setPlace(undefined),
    onCardLayout({ nativeEvent }: LayoutChangeEvent) {
      if (hasStarted.current) return;
      hasStarted.current = true;
      const y = Math.max(0, nativeEvent.layout.y - ABOVE);
      listRef.current?.scrollTo({ y, animated: !isStill });
      timer.current = setTimeout(() => void look(), SCROLL_MS);
    },
  };
}
