import { getRoleProfileCardHeight, LEAST_OVERFLOW, ROLE_PROFILE_CARD } from '../cardGeometry';
import type { CardHeights } from '../card/useCardHeights';

interface Surroundings {
  /** The measured heights of the card. Absent until the card has reported them. */
  heights?: CardHeights;
  hasBody: boolean;
  windowHeight: number;
  topInset: number;
  bottomInset: number;
}

/**
 * Returns the heights between which the card moves, from its content and the size of the screen.
 */
export function getCardSizes({ heights, hasBody, ...screen }: Surroundings) {
  const ceiling = getRoleProfileCardHeight({ expanded: true, ...screen });
  if (!heights) {
    const { collapsedHeight } = ROLE_PROFILE_CARD;
    return { ceiling, canExpand: false, collapsed: collapsedHeight, expanded: ceiling };
  }
  // Such a card does not expand. It scrolls as a whole.
  const isCramped = heights.collapsed > ceiling;
  const canExpand = hasBody && !isCramped && heights.full > heights.collapsed + LEAST_OVERFLOW;
  const collapsed = Math.min(ceiling, heights.collapsed);
  const expanded = canExpand ? Math.max(collapsed, Math.min(ceiling, heights.full)) : collapsed;
  return { ceiling, canExpand, collapsed, expanded };
}
