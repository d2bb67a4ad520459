import { rgbToRgba } from '@/ui/theme';

/** The card of a role's profile, in points. */
export const ROLE_PROFILE_CARD = {
  expandedHeight: 684,
  expandedTopOffset: 130,
  collapsedHeight: 380,
  radius: 28,
  immersiveBarRadius: 40,
  /** How opaque the card is. */
  androidOverlay: 0.94,
  /** How dark the pictures are behind the card. */
  backgroundDim: 0.2,
  innerStroke: 'rgba(255, 255, 255, 0.6)',
  innerStrokeDark: 'rgba(0, 0, 0, 0.6)',
  headerReserve: 52,
  minHeight: 240,
  collapsedBodyMaxLines: 8,
  bodyLineHeight: 24,
} as const;

/** A body that is taller than its cut form by no more than this is shown whole. */
export const LEAST_OVERFLOW = 0.8 * ROLE_PROFILE_CARD.bodyLineHeight;

export const overlayColor = (isDark: boolean, surface: string): string =>
  rgbToRgba(isDark ? surface : '255 255 255', ROLE_PROFILE_CARD.androidOverlay);

interface CardRoom {
  expanded: boolean;
  windowHeight: number;
  topInset: number;
  bottomInset: number;
  headerReserve?: number;
}

/** How tall the card may be on this screen. */
export function getRoleProfileCardHeight({
  expanded,
  windowHeight,
  topInset,
  bottomInset,
  headerReserve = ROLE_PROFILE_CARD.headerReserve,
}: CardRoom): number {
  const { expandedTopOffset, expandedHeight, collapsedHeight, minHeight } = ROLE_PROFILE_CARD;
  const above = expanded ? expandedTopOffset : topInset + headerReserve;
  const room = Math.max(minHeight, windowHeight - above - bottomInset);
  return Math.min(room, expanded ? expandedHeight : collapsedHeight);
}
