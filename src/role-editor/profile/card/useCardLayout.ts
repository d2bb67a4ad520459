import { useEffect, useEffectEvent, useState } from 'react';
import { getCardLayout, type CardHeights } from './cardHeights';
import { shortenText } from './profileTexts';

/** What the card knows about its body. The heights are missing until the body is laid out. */
export interface BodyMeasurements {
  wholeBody?: number;
  shortenedBody?: number;
  /** The first lines of the whole body, as they are wrapped on the screen. */
  lines: string[];
}

const UNMEASURED_BODY: BodyMeasurements = { lines: [] };
const MISSING_BODY: BodyMeasurements = { wholeBody: 0, shortenedBody: 0, lines: [] };

interface CardLayoutInput {
  /** Identifies the texts in the card's body. Empty if the role has no texts. */
  contentKey: string;
  hasFooter: boolean;
  /** The height that is available for the card. */
  maxHeight: number;
  /** Called when all parts of the card are measured, and whenever its heights change. */
  onHeightChange?: (heights: CardHeights) => void;
}

/**
 * Decides how the card shows its body, from measurements that the card reports:
 * 1. The heights of the header and the footer limit the number of lines in a shortened body.
 * 2. An invisible copy of the whole body shows where these lines end.
 * 3. An invisible copy of the shortened body shows whether shortening saves enough space.
 */
export function useCardLayout({
  contentKey,
  hasFooter,
  maxHeight,
  onHeightChange,
}: CardLayoutInput) {
  const [header, setHeader] = useState<number>();
  const [footer, setFooter] = useState<number>();
  const [measured, setMeasured] = useState({ contentKey, body: UNMEASURED_BODY });
  // The measurements of other texts say nothing about the current texts.
  const measuredBody = measured.contentKey === contentKey ? measured.body : UNMEASURED_BODY;
  const { lines, ...bodyHeights } = contentKey ? measuredBody : MISSING_BODY;
  const { kind, maxLines, heights } = getCardLayout(
    { header, footer: hasFooter ? footer : 0, ...bodyHeights },
    maxHeight,
  );

  const reportHeights = useEffectEvent((newHeights: CardHeights) => onHeightChange?.(newHeights));
  const { full, collapsed } = heights ?? {};
  useEffect(() => {
    if (full !== undefined && collapsed !== undefined) reportHeights({ full, collapsed });
  }, [full, collapsed]);

  return {
    kind,
    maxLines,
    /** The text of a shortened body. Empty if the whole body fits or is not laid out yet. */
    shortenedText: shortenText(lines, maxLines),
    setHeaderHeight: setHeader,
    setFooterHeight: setFooter,
    addBodyMeasurements: (measurements: Partial<BodyMeasurements>) =>
      setMeasured((now) => {
        const body = now.contentKey === contentKey ? now.body : UNMEASURED_BODY;
        return { contentKey, body: { ...body, ...measurements } };
      }),
  };
}
