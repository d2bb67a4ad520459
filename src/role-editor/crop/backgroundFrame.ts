import type { Size } from '@/ui/crop/cropGeometry';

/**
 * Sizes in the background editor, in points. The editor is a panel that contains a card for each
 * image.
 */
export const ROLE_BACKGROUND_FRAME = {
  height: 526,
  radius: 28,
  /** The width of the editor's white panel, and the maximum width of the cards in the panel. */
  whiteWidth: 361,
  whiteHeight: 640,
  /**
   * The distance from the top of the panel to the cards. "Gray" in the name refers to the grey card
   * for adding images.
   */
  grayTop: 64,
} as const;

/** The width divided by the height, used while the size of the screen is unknown. */
const DEFAULT_ASPECT_RATIO = 9 / 16;

type BackgroundFrame = typeof ROLE_BACKGROUND_FRAME & Size & { aspect: number };

/**
 * Returns the sizes of the background editor, which shows each image in a card with the screen's
 * aspect ratio.
 */
export function getRoleBackgroundFrame(screenWidth: number, screenHeight: number): BackgroundFrame {
  const { height, whiteWidth } = ROLE_BACKGROUND_FRAME;
  const hasScreenSize = screenWidth > 0 && screenHeight > 0;
  const screenAspectRatio = hasScreenSize ? screenWidth / screenHeight : DEFAULT_ASPECT_RATIO;
  const width = Math.round(Math.min(whiteWidth, height * screenAspectRatio));
  return { ...ROLE_BACKGROUND_FRAME, width, aspect: width / height };
}
