import { useCallback, useEffect, useRef, useState } from 'react';
import type { CardHeights } from '../card/useCardHeights';

const isNear = (before: CardHeights, { full, collapsed }: CardHeights) =>
  Math.abs(before.full - full) < 1 && Math.abs(before.collapsed - collapsed) < 1;

/** What the card tells of its heights, taken over at most once a frame. */
export function useReportedHeights() {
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
      const { current } = latest;
      if (current) setHeights((before) => (before && isNear(before, current) ? before : current));
    });
  }, []);

  return { heights, report };
}
