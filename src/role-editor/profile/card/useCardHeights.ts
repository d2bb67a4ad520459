import { useEffect, useState } from 'react';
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

/** Returns undefined for a view that is not laid out yet. */
const readLayoutHeight = ({ nativeEvent }: LayoutChangeEvent): number | undefined =>
  Math.ceil(nativeEvent.layout.height) || undefined;

interface HeightsMeasuredSoFar extends Partial<CardBodyHeights> {
  /** Identifies the texts that were measured. */
  contentKey: string;
}

/**
 * Returns the heights of the whole and of the shortened body. Returns undefined until both heights
 * are measured.
 */
function getCardBodyHeights(
  measured: HeightsMeasuredSoFar,
  contentKey: string,
): CardBodyHeights | undefined {
  if (!contentKey) return { whole: 0, shortened: 0 };
  const { whole, shortened } = measured;
  const isCurrent = measured.contentKey === contentKey;
  return isCurrent && whole !== undefined && shortened !== undefined
    ? { whole, shortened }
    : undefined;
}

interface CardHeightsInput {
  /**
   * Identifies the texts in the card's body. When the key changes, the body is measured again.
   * Empty if the role has no texts.
   */
  contentKey: string;
  hasFooter: boolean;
  maxHeight: number;
  onHeightChange?: (heights: CardHeights) => void;
}

/**
 * Measures the parts of the card, and reports its heights whenever they change. Reports nothing
 * until all parts are measured.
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
  const [measuredBody, setMeasuredBody] = useState<HeightsMeasuredSoFar>({ contentKey });

  const heightWithoutBody = getCardHeightWithoutBody(header ?? 0, hasFooter ? footer : undefined);
  const body = getCardBodyHeights(measuredBody, contentKey);
  const isMeasured = header !== undefined && (!hasFooter || footer !== undefined);
  const heights = isMeasured && body ? getCardHeights(heightWithoutBody, body) : undefined;
  const layout: CardBodyLayout =
    heights && body ? getCardBodyLayout(body, heights, maxHeight) : 'fixed';

  const { full, collapsed } = heights ?? {};
  useEffect(() => {
    if (full !== undefined && collapsed !== undefined) onHeightChange?.({ full, collapsed });
  }, [full, collapsed, onHeightChange]);

  return {
    layout,
    /** The number of lines in a shortened body. */
    maxLines: countFittingBodyLines(maxHeight, heightWithoutBody),
    measureHeader: (event: LayoutChangeEvent) => setHeader(readLayoutHeight(event) ?? header),
    measureFooter: (event: LayoutChangeEvent) => setFooter(readLayoutHeight(event) ?? footer),
    measureBody: (version: keyof CardBodyHeights, event: LayoutChangeEvent) => {
      const height = readLayoutHeight(event);
      if (height === undefined) return;
      setMeasuredBody((old) => {
        // If the texts have changed, drop the heights that were measured for the old texts.
        if (old.contentKey !== contentKey) return { contentKey, [version]: height };
        return old[version] === height ? old : { ...old, [version]: height };
      });
    },
  };
}
