import { useEffect, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { MIN_HEIGHT_REDUCTION, ROLE_PROFILE_CARD } from '../cardGeometry';

/** Paddings and gaps of the card, in points. `toggle` is the height of the "Show more" button. */
export const CARD_SPACING = { top: 20, side: 20, bottom: 16, footer: 12, toggle: 30 };
/** The space between the header and the first line of the body. */
const BODY_TOP_SPACING = 29;

/** Height of the card with the whole body, and with a shortened body. */
export interface CardHeights {
  full: number;
  collapsed: number;
}

/**
 * The body is measured in two versions: the whole text, and the first lines that a collapsed card
 * shows.
 */
export type BodyVersion = 'whole' | 'shortened';
type BodyHeights = Record<BodyVersion, number>;

/** The heights of a card whose role has no texts. */
const EMPTY_BODY_HEIGHTS: BodyHeights = { whole: 0, shortened: 0 };

/**
 * How the card shows its texts:
 * - `whole`: the texts are short, or not measured yet
 * - `shortenable`: the user can switch between a shortened and the whole text
 * - `cramped`: even with a shortened text, the card is too tall for the screen, so it scrolls
 */
export type CardLayout = 'whole' | 'shortenable' | 'cramped';

/**
 * Returns the height of the card without the body and its "Show more" button. `footer` is undefined
 * if the card has no footer, or if the footer is not measured yet.
 */
function getHeightWithoutBody(header: number, footer: number | undefined): number {
  const footerHeight = footer === undefined ? 0 : footer + CARD_SPACING.footer;
  return CARD_SPACING.top + header + footerHeight + CARD_SPACING.bottom;
}

const canShortenBody = ({ whole, shortened }: BodyHeights): boolean =>
  whole > shortened + MIN_HEIGHT_REDUCTION;

function getCardHeights(heightWithoutBody: number, body: BodyHeights): CardHeights {
  if (!canShortenBody(body)) {
    const height = heightWithoutBody + body.whole;
    return { full: height, collapsed: height };
  }
  const heightWithToggle = heightWithoutBody + CARD_SPACING.toggle;
  return { full: heightWithToggle + body.whole, collapsed: heightWithToggle + body.shortened };
}

/** Returns how many lines of a shortened body fit on the screen. */
function countFittingLines(maxHeight: number, heightWithoutBody: number): number {
  const usedHeight = heightWithoutBody + BODY_TOP_SPACING + CARD_SPACING.toggle;
  const { bodyLineHeight, collapsedBodyMaxLines } = ROLE_PROFILE_CARD;
  const fittingLineCount = Math.floor((maxHeight - usedHeight) / bodyLineHeight);
  return Math.min(collapsedBodyMaxLines, Math.max(1, fittingLineCount));
}

/** Returns undefined for a view that is not laid out yet. */
const readLayoutHeight = ({ nativeEvent }: LayoutChangeEvent): number | undefined =>
  Math.ceil(nativeEvent.layout.height) || undefined;

interface MeasuredBody extends Partial<BodyHeights> {
  /** Identifies the texts that were measured. */
  contentKey: string;
}

interface CardHeightsInput {
  /** A string that changes with the body's texts. Empty if the role has no texts. */
  contentKey: string;
  hasFooter: boolean;
  maxHeight: number;
  onHeightChange?: (heights: CardHeights) => void;
}

/** Measures the parts of the card, and reports its heights whenever they change. */
export function useCardHeights({
  contentKey,
  hasFooter,
  maxHeight,
  onHeightChange,
}: CardHeightsInput) {
  // All heights are undefined until the parts are measured.
  const [header, setHeader] = useState<number>();
  const [footer, setFooter] = useState<number>();
  const [measuredBody, setMeasuredBody] = useState<MeasuredBody>({ contentKey });
  // If the texts have changed, ignore the heights that were measured for the old texts.
  const { whole, shortened } = measuredBody.contentKey === contentKey ? measuredBody : {};

  const isMeasured =
    header !== undefined &&
    (!hasFooter || footer !== undefined) &&
    (!contentKey || (whole !== undefined && shortened !== undefined));
  const heightWithoutBody = getHeightWithoutBody(header ?? 0, hasFooter ? footer : undefined);
  const body = contentKey ? { whole: whole ?? 0, shortened: shortened ?? 0 } : EMPTY_BODY_HEIGHTS;
  const { full, collapsed } = getCardHeights(heightWithoutBody, body);
  useEffect(() => {
    if (isMeasured) onHeightChange?.({ full, collapsed });
  }, [isMeasured, full, collapsed, onHeightChange]);

  let layout: CardLayout = 'whole';
  if (isMeasured && canShortenBody(body)) layout = 'shortenable';
  if (isMeasured && collapsed > maxHeight) layout = 'cramped';

  return {
    layout,
    /** The number of lines in a shortened body. */
    maxLines: countFittingLines(maxHeight, heightWithoutBody),
    measureHeader: (event: LayoutChangeEvent) => setHeader(readLayoutHeight(event) ?? header),
    measureFooter: (event: LayoutChangeEvent) => setFooter(readLayoutHeight(event) ?? footer),
    measureBody: (version: BodyVersion, event: LayoutChangeEvent) => {
      const height = readLayoutHeight(event);
      if (height === undefined) return;
      setMeasuredBody((old) => {
        if (old.contentKey !== contentKey) return { contentKey, [version]: height };
        return old[version] === height ? old : { ...old, [version]: height };
      });
    },
  };
}
