import type { Size } from '@/ui/crop/cropGeometry';

/** The card on which a background picture is shown while it is edited, in points. */
export const ROLE_BACKGROUND_FRAME = {
  height: 526,
  radius: 28,
  /** The panel behind the card; a card is never wider. */
  whiteWidth: 361,
  whiteHeight: 640,
  /** How far the card is below the panel's top. */
  grayTop: 64,
} as const;

/** When the screen's shape is not known. */
const USUAL_ASPECT = 9 / 16;

type BackgroundFrame = typeof ROLE_BACKGROUND_FRAME & Size & { aspect: number };

/** A card in the shape of the screen that the picture will fill. */
export function getRoleBackgroundFrame(screenWidth: number, screenHeight: number): BackgroundFrame {
  const { height, whiteWidth } = ROLE_BACKGROUND_FRAME;
  const isKnown = screenWidth > 0 && screenHeight > 0;
  const screenAspect = isKnown ? screenWidth / screenHeight : USUAL_ASPECT;
  const width = Math.round(Math.min(whiteWidth, height * screenAspect));
  return { ...ROLE_BACKGROUND_FRAME, width, aspect: width / height };
}
