import { useEffect, useRef, useState } from 'react';
import type { LayoutChangeEvent, ScrollView, View } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';
import { measureViewOnScreen } from '@/ui/kit';
import type { ElementLayout } from './HighlightOverlay';

/** The distance from the top of the list to the card after scrolling, in points. */
const SPACE_ABOVE_CARD = 24;
/**
 * The time to wait before the first measurement. The scroll animation usually ends within this
 * time.
 */
const SCROLL_DURATION_MS = 400;
/** How often the position of the card is measured while the list is still scrolling. */
const MEASURE_INTERVAL_MS = 80;

const measureView = (view: View) =>
  new Promise<ElementLayout>((resolve) => measureViewOnScreen(view, resolve));

/**
 * Scrolls to one card of a list, once per visit, and then sets `cardLayout` to the card's position.
 * The page must show a `HighlightOverlay` there, and call `finish` when the animation has ended.
 *
 * Attach the returned refs to the page, the list and the card, and pass `onCardLayout` to the card,
 * which starts the scrolling. The card must be a direct child of the list.
 */
export function useScrollToHighlightedCard() {
  const pageRef = useRef<View>(null);
  const listRef = useRef<ScrollView>(null);
  const cardRef = useRef<View>(null);
  const isMotionReduced = useReducedMotion();
  const [hasScrolled, setHasScrolled] = useState(false);
  const [cardLayout, setCardLayout] = useState<ElementLayout>();

  useEffect(() => {
    if (!hasScrolled) return undefined;
    let isCancelled = false;
    let timer: ReturnType<typeof setTimeout>;

    /**
     * Measures the card repeatedly. When two measurements return the same position, the list has
     * stopped moving. This takes longer if the user continues to scroll.
     */
    async function measureUntilStill(previousY?: number): Promise<void> {
      if (!cardRef.current || !pageRef.current) return;
      const [card, page] = await Promise.all([
        measureView(cardRef.current),
        measureView(pageRef.current),
      ]);
      if (isCancelled) return;
      const y = card.y - page.y;
      if (y === previousY) setCardLayout({ ...card, x: card.x - page.x, y });
      else timer = setTimeout(() => void measureUntilStill(y), MEASURE_INTERVAL_MS);
    }

    timer = setTimeout(() => void measureUntilStill(), SCROLL_DURATION_MS);
    return () => {
      isCancelled = true;
      clearTimeout(timer);
    };
  }, [hasScrolled]);

  return {
    pageRef,
    listRef,
    cardRef,
    /** Undefined while the card is not highlighted. */
    cardLayout,
    finish: () => setCardLayout(undefined),
    onCardLayout({ nativeEvent }: LayoutChangeEvent) {
      if (hasScrolled) return;
      setHasScrolled(true);
      const y = Math.max(0, nativeEvent.layout.y - SPACE_ABOVE_CARD);
      listRef.current?.scrollTo({ y, animated: !isMotionReduced });
    },
  };
}
