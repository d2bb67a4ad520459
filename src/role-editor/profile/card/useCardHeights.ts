import { useEffect, useEffectEvent, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import {
  countFittingBodyLines,
  getCardBodyLayout,
  getCardHeights,
  getCardHeightWithoutBody,
  type CardBodyHeights,
  type CardBodyLayout,
  type CardHeights,
} from './cardHeights';
import { shortenText } from './profileTexts';

/** Returns undefined for a view that is not laid out yet. */
const readLayoutHeight = ({ nativeEvent }: LayoutChangeEvent): number | undefined =>
  Math.ceil(nativeEvent.layout.height) || undefined;

/** Measurements of the card's texts. The heights are missing until the texts are laid out. */
interface CardBodyMeasurements extends Partial<CardBodyHeights> {
  /** Identifies the measured texts. When the texts change, their measurements are dropped. */
  contentKey: string;
  /**
   * The first lines of the card's text, as they are wrapped on the screen. Empty until the text is
   * laid out.
   */
  lines: string[];
}

function getBodyHeights({ contentKey, whole, shortened }: CardBodyMeasurements) {
  if (!contentKey) return { whole: 0, shortened: 0 };
  return whole !== undefined && shortened !== undefined ? { whole, shortened } : undefined;
}

interface CardHeightsInput {
  /** Identifies the texts in the card's body. Empty if the role has no texts. */
  contentKey: string;
  hasFooter: boolean;
  /** The height that is available for the card. */
  maxHeight: number;
  /** Called when all parts of the card are measured, and whenever its heights change. */
  onHeightChange?: (heights: CardHeights) => void;
}

/**
 * Measures the parts of the card, and decides how the card shows its texts. The card must render
 * its header and footer with `measureHeader` and `measureFooter`, and `TextHeightMeasurer` with
 * `measurerProps`.
 */
export function useCardHeights({
  contentKey,
  hasFooter,
  maxHeight,
  onHeightChange,
}: CardHeightsInput) {
  // These heights are undefined until the parts are measured.
  const [header, setHeader] = useState<number>();
  const [footer, setFooter] = useState<number>();
  const [texts, setTexts] = useState<CardBodyMeasurements>({ contentKey, lines: [] });
  // If the role has new texts, drop the measurements of the old texts.
  if (texts.contentKey !== contentKey) setTexts({ contentKey, lines: [] });

  const heightWithoutBody = getCardHeightWithoutBody(header ?? 0, hasFooter ? footer : undefined);
  const maxLines = countFittingBodyLines(maxHeight, heightWithoutBody);
  const body = getBodyHeights(texts);
  const isMeasured = header !== undefined && (!hasFooter || footer !== undefined);
  const heights = isMeasured && body ? getCardHeights(heightWithoutBody, body) : undefined;
  const layout: CardBodyLayout =
    heights && body ? getCardBodyLayout(body, heights, maxHeight) : 'fixed';

  const reportHeights = useEffectEvent((newHeights: CardHeights) => onHeightChange?.(newHeights));
  const { full, collapsed } = heights ?? {};
  useEffect(() => {
    if (full !== undefined && collapsed !== undefined) reportHeights({ full, collapsed });
  }, [full, collapsed]);

  const shortenedText = shortenText(texts.lines, maxLines);
  const measureBody = (version: keyof CardBodyHeights, event: LayoutChangeEvent) => {
    const height = readLayoutHeight(event);
    if (height !== undefined) setTexts((now) => ({ ...now, [version]: height }));
  };
  return {
    layout,
    /** The number of lines in a shortened body. */
    maxLines,
    /** The first `maxLines` lines of the body. Empty if the body fits or is not laid out yet. */
    shortenedText,
    measureHeader: (event: LayoutChangeEvent) => setHeader(readLayoutHeight(event) ?? header),
    measureFooter: (event: LayoutChangeEvent) => setFooter(readLayoutHeight(event) ?? footer),
    measurerProps: {
      contentKey,
      lines: maxLines,
      shortenedText,
      onMeasure: measureBody,
      onLines: (lines: string[]) => setTexts((now) => ({ ...now, lines })),
    },
  };
}
