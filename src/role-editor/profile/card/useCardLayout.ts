import { useEffect, useEffectEvent, useState } from 'react';
import { createHeightListener, getCardLayout, type CardHeights } from './cardHeights';
import { shortenText } from './profileTexts';

/** Measurements of the card's texts. The heights are missing until the texts are laid out. */
export interface BodyMeasurements {
  wholeBody?: number;
  shortenedBody?: number;
  /** The first lines of the body's text, as wrapped on the screen. */
  lines: string[];
}

const UNMEASURED_BODY: BodyMeasurements = { lines: [] };

interface CardLayoutInput {
  /** Must change with the card's texts, so that the measurements of old texts are ignored. */
  contentKey: string;
  hasBody: boolean;
  hasFooter: boolean;
  /** The height that is available for the card. */
  maxHeight: number;
  /** Called when all parts of the card are measured, and whenever its heights change. */
  onHeightChange?: (heights: CardHeights) => void;
}

/**
 * Decides how the card shows its body. The card must render `TextHeightMeasurer`, which measures
 * invisible copies of the texts: the copy of the whole body shows where each line ends, and the copy
 * of the shortened body shows whether shortening saves enough space.
 */
export function useCardLayout({
  contentKey,
  hasBody,
  hasFooter,
  maxHeight,
  onHeightChange,
}: CardLayoutInput) {
  const [header, setHeader] = useState<number>();
  const [footer, setFooter] = useState<number>();
  const [measured, setMeasured] = useState({ contentKey, body: UNMEASURED_BODY });
  // After the texts have changed, ignore the measurements of the old texts.
  const body = measured.contentKey === contentKey ? measured.body : UNMEASURED_BODY;
  const { kind, maxLines, heights } = getCardLayout(
    {
      header,
      wholeBody: hasBody ? body.wholeBody : 0,
      shortenedBody: hasBody ? body.shortenedBody : 0,
      footer: hasFooter ? footer : 0,
    },
    maxHeight,
  );

  const reportHeights = useEffectEvent((newHeights: CardHeights) => onHeightChange?.(newHeights));
  const { full, collapsed } = heights ?? {};
  useEffect(() => {
    if (full !== undefined && collapsed !== undefined) reportHeights({ full, collapsed });
  }, [full, collapsed]);

  const addMeasurement = (measurement: Partial<BodyMeasurements>) =>
    setMeasured((now) => {
      const earlier = now.contentKey === contentKey ? now.body : UNMEASURED_BODY;
      return { contentKey, body: { ...earlier, ...measurement } };
    });
  /** The text of a shortened body. Empty if the whole body fits or is not laid out yet. */
  const shortenedText = shortenText(body.lines, maxLines);
  return {
    kind,
    maxLines,
    shortenedText,
    onHeaderLayout: createHeightListener(setHeader),
    onFooterLayout: createHeightListener(setFooter),
    measurerProps: { contentKey, maxLines, shortenedText, onMeasure: addMeasurement },
  };
}
