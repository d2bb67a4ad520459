import { rgbToRgba } from '@/ui/theme';

/** Sizes and colours of the card in a role's profile. Lengths are in points. */
export const ROLE_PROFILE_CARD = {
  expandedHeight: 684,
  expandedTopOffset: 130,
  collapsedHeight: 380,
  radius: 28,
  immersiveBarRadius: 40,
  /** The opacity of the card's background on all platforms, not only on Android. */
  androidOverlay: 0.94,
  /** The opacity of the black layer between the images and the card. */
  backgroundDim: 0.2,
  innerStroke: 'rgba(255, 255, 255, 0.6)',
  innerStrokeDark: 'rgba(0, 0, 0, 0.6)',
  headerReserve: 52,
  minHeight: 240,
  collapsedBodyMaxLines: 8,
  bodyLineHeight: 24,
} as const;

/** A text is shortened only if this reduces its height by at least this value. */
export const MIN_TEXT_HEIGHT_WORTH_HIDING = 0.8 * ROLE_PROFILE_CARD.bodyLineHeight;

export const overlayColor = (isDark: boolean, surface: string): string =>
  rgbToRgba(isDark ? surface : '255 255 255', ROLE_PROFILE_CARD.androidOverlay);

interface CardHeightInput {
  expanded: boolean;
  windowHeight: number;
  topInset: number;
  bottomInset: number;
  headerReserve?: number;
}

/** Returns the maximum height of the card: a fixed height, or less if the screen is too small. */
export function getRoleProfileCardHeight({
  expanded,
  windowHeight,
  topInset,
  bottomInset,
  headerReserve = ROLE_PROFILE_CARD.headerReserve,
}: CardHeightInput): number {
  const { expandedTopOffset, expandedHeight, collapsedHeight, minHeight } = ROLE_PROFILE_CARD;
  const reservedHeight = expanded ? expandedTopOffset : topInset + headerReserve;
  const availableHeight = Math.max(minHeight, windowHeight - reservedHeight - bottomInset);
  return Math.min(availableHeight, expanded ? expandedHeight : collapsedHeight);
}
