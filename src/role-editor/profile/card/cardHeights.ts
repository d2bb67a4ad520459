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

/** Heights of the card with the whole body, and with a shortened body. */
export interface CardHeights {
  full: number;
  collapsed: number;
}

/** The heights of the whole body, and of the body with only its first lines. */
export interface CardBodyHeights {
  whole: number;
  shortened: number;
}

/**
 * How the card shows the body:
 * - `fixed`: the body is short, or not measured yet, so the card shows all of it
 * - `shortenable`: the user can switch between a shortened and the whole body
 * - `cramped`: even with a shortened body, the card is too tall for the screen, so it scrolls
 */
export type CardBodyLayout = 'fixed' | 'shortenable' | 'cramped';

/**
 * Returns the height of the card without the body and its "Show more" button. `footer` is undefined
 * if the card has no footer, or if the footer is not measured yet.
 */
export function getCardHeightWithoutBody(header: number, footer: number | undefined): number {
  const footerHeight = footer === undefined ? 0 : footer + CARD_SPACING.footer;
  return CARD_SPACING.top + header + footerHeight + CARD_SPACING.bottom;
}

const canShortenBody = ({ whole, shortened }: CardBodyHeights): boolean =>
  whole > shortened + MIN_TEXT_HEIGHT_WORTH_HIDING;

export function getCardHeights(heightWithoutBody: number, body: CardBodyHeights): CardHeights {
  if (!canShortenBody(body)) {
    const height = heightWithoutBody + body.whole;
    return { full: height, collapsed: height };
  }
  const heightWithToggle = heightWithoutBody + getToggleHeight();
  return { full: heightWithToggle + body.whole, collapsed: heightWithToggle + body.shortened };
}

export function getCardBodyLayout(
  body: CardBodyHeights,
  { collapsed }: CardHeights,
  maxHeight: number,
): CardBodyLayout {
  if (collapsed > maxHeight) return 'cramped';
  return canShortenBody(body) ? 'shortenable' : 'fixed';
}

/** Returns how many lines of a shortened body fit on the screen. */
export function countFittingBodyLines(maxHeight: number, heightWithoutBody: number): number {
  const usedHeight = heightWithoutBody + BODY_TOP_SPACING + getToggleHeight();
  const { bodyLineHeight, collapsedBodyMaxLines } = ROLE_PROFILE_CARD;
  const fittingLineCount = Math.floor((maxHeight - usedHeight) / bodyLineHeight);
  return Math.min(collapsedBodyMaxLines, Math.max(1, fittingLineCount));
}
