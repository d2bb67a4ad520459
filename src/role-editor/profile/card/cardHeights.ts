import type { LayoutChangeEvent } from 'react-native';
import { getTextScale } from '@/ui/theme/textScale';
import { MIN_TEXT_HEIGHT_WORTH_HIDING, ROLE_PROFILE_CARD } from '../cardGeometry';

/*
 * The card of a profile consists of a header, a body with the role's texts, and an optional footer.
 * If the body is long, the card shows only its first lines and a "Show more" button. All heights
 * are in points.
 */

export const CARD_SPACING = { top: 20, side: 20, bottom: 16, footer: 12 };

/** Returns the height of the "Show more" button, whose text grows with the user's text size. */
const getToggleHeight = (): number => 8 + Math.ceil(22 * getTextScale());

/** The space between the header and the first line of the body. */
const BODY_TOP_SPACING = 29;

/** The card's heights with the whole text and with a shortened text. Equal for short texts. */
export interface CardHeights {
  full: number;
  collapsed: number;
}

/**
 * The heights of the card's parts. A height is undefined until the part is laid out, and 0 if the
 * card lacks the part.
 */
export interface CardPartHeights {
  header?: number;
  wholeBody?: number;
  /** The height of a body that shows only its first lines. */
  shortenedBody?: number;
  footer?: number;
}

export interface CardLayout {
  /**
   * How the card shows the body:
   * - `fixed`: the body is short, or not measured yet, so the card shows all of it
   * - `shortenable`: the user can switch between a shortened and the whole body
   * - `cramped`: even with a shortened body, the card is too tall for the screen, so it scrolls
   */
  kind: 'fixed' | 'shortenable' | 'cramped';
  /** The number of lines in a shortened body. */
  maxLines: number;
  /** Undefined until all parts of the card are laid out. */
  heights?: CardHeights;
}

/** Returns how many lines of a shortened body fit on the screen. */
function countFittingBodyLines(maxHeight: number, heightWithoutBody: number): number {
  const usedHeight = heightWithoutBody + BODY_TOP_SPACING + getToggleHeight();
  const { bodyLineHeight, collapsedBodyMaxLines } = ROLE_PROFILE_CARD;
  const fittingLineCount = Math.floor((maxHeight - usedHeight) / bodyLineHeight);
  return Math.min(collapsedBodyMaxLines, Math.max(1, fittingLineCount));
}

/** Decides how the card shows its body if `maxHeight` is available for the whole card. */
export function getCardLayout(
  { header, wholeBody, shortenedBody, footer }: CardPartHeights,
  maxHeight: number,
): CardLayout {
  const footerHeight = footer ? footer + CARD_SPACING.footer : 0;
  const heightWithoutBody = CARD_SPACING.top + (header ?? 0) + footerHeight + CARD_SPACING.bottom;
  const maxLines = countFittingBodyLines(maxHeight, heightWithoutBody);
  if (
    header === undefined ||
    wholeBody === undefined ||
    shortenedBody === undefined ||
    footer === undefined
  ) {
    return { kind: 'fixed', maxLines };
  }

  const isShortenable = wholeBody > shortenedBody + MIN_TEXT_HEIGHT_WORTH_HIDING;
  const toggleHeight = isShortenable ? getToggleHeight() : 0;
  const heights = {
    full: heightWithoutBody + wholeBody + toggleHeight,
    collapsed: heightWithoutBody + (isShortenable ? shortenedBody : wholeBody) + toggleHeight,
  };
  if (heights.collapsed > maxHeight) return { kind: 'cramped', maxLines, heights };
  return { kind: isShortenable ? 'shortenable' : 'fixed', maxLines, heights };
}

/**
 * Creates an `onLayout` handler that reports the view's height in whole points. Ignores the height
 * 0, which means that the view is not laid out yet.
 */
export const createHeightListener =
  (report: (height: number) => void) =>
  ({ nativeEvent }: LayoutChangeEvent): void => {
    const height = Math.ceil(nativeEvent.layout.height);
    if (height > 0) report(height);
  };
