import {
  getRoleProfileCardHeight,
  MIN_TEXT_HEIGHT_WORTH_HIDING,
  ROLE_PROFILE_CARD,
} from '../cardGeometry';
import type { CardHeights } from '../card/cardHeights';

interface CardSizesInput {
  /** The measured heights of the card. Missing until the card has reported them. */
  heights?: CardHeights;
  hasBody: boolean;
  windowHeight: number;
  topInset: number;
  bottomInset: number;
}

/**
 * Returns the collapsed, the expanded and the maximum height of the card. They depend on the card's
 * content and on the size of the screen.
 */
export function getCardSnapHeights({ heights, hasBody, ...screen }: CardSizesInput) {
  const maxCardHeight = getRoleProfileCardHeight({ expanded: true, ...screen });
  if (!heights) {
    const { collapsedHeight } = ROLE_PROFILE_CARD;
    return {
      maxCardHeight,
      canExpand: false,
      collapsed: collapsedHeight,
      expanded: maxCardHeight,
    };
  }
  // Whether the card is too tall for the screen even when it is collapsed. The card then scrolls
  // instead of expanding.
  const isCramped = heights.collapsed > maxCardHeight;
  const canExpand =
    hasBody && !isCramped && heights.full > heights.collapsed + MIN_TEXT_HEIGHT_WORTH_HIDING;
  const collapsed = Math.min(maxCardHeight, heights.collapsed);
  const expanded = canExpand
    ? Math.max(collapsed, Math.min(maxCardHeight, heights.full))
    : collapsed;
  return { maxCardHeight, canExpand, collapsed, expanded };
}
