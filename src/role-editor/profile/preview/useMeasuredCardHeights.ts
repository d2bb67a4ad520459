import { useCallback, useEffect, useRef, useState } from 'react';
import type { CardHeights } from '../card/cardHeights';

const areHeightsClose = (a: CardHeights, b: CardHeights) =>
  Math.abs(a.full - b.full) < 1 && Math.abs(a.collapsed - b.collapsed) < 1;

/**
 * Returns the measured heights of the role's card, with its whole text and with a shortened text.
 * The card reports new heights with `report`, which causes at most one re-render per frame.
 */
export function useMeasuredCardHeights() {
  const [heights, setHeights] = useState<CardHeights>();
  const latest = useRef<CardHeights>(undefined);
  const frame = useRef<number>(undefined);
  useEffect(
    () => () => {
      if (frame.current !== undefined) cancelAnimationFrame(frame.current);
    },
    [],
  );

  const report = useCallback(({ full, collapsed }: CardHeights) => {
    latest.current = { full: Math.round(full), collapsed: Math.round(collapsed) };
    frame.current ??= requestAnimationFrame(() => {
      frame.current = undefined;
      const reported = latest.current;
      if (!reported) return;
      setHeights((shown) => (shown && areHeightsClose(shown, reported) ? shown : reported));
    });
  }, []);

  return { heights, report };
}
