import { getRoleProfileCardHeight, LEAST_OVERFLOW, ROLE_PROFILE_CARD } from '../cardGeometry';
import type { CardHeights } from '../card/useCardHeights';

interface Surroundings {
  /** What the card has told of itself so far. */
  heights?: CardHeights;
  hasBody: boolean;
  windowHeight: number;
  topInset: number;
  bottomInset: number;
}

/** How tall the card is to be, which its content and the screen decide together. */
export function getCardSizes({ heights, hasBody, ...screen }: Surroundings) {
  const ceiling = getRoleProfileCardHeight({ expanded: true, ...screen });
  if (!heights) {
    const { collapsedHeight } = ROLE_PROFILE_CARD;
    return { ceiling, canExpand: false, collapsed: collapsedHeight, expanded: ceiling };
  }
  // A card that is cut off even so scrolls as a whole.
  const isCramped = heights.collapsed > ceiling;
  const canExpand = hasBody && !isCramped && heights.full > heights.collapsed + LEAST_OVERFLOW;
  const collapsed = Math.min(ceiling, heights.collapsed);
  const expanded = canExpand ? Math.max(collapsed, Math.min(ceiling, heights.full)) : collapsed;
  return { ceiling, canExpand, collapsed, expanded };
}
