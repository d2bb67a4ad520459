import { getRoleBackgroundFrame } from '../crop/backgroundFrame';

const GAP = 12;
const SIDE_MARGINS = 32;

/** How the panel with its cards fits on the screen, in points. */
export function getBackgroundsLayout(screenWidth: number, screenHeight: number) {
  const frame = getRoleBackgroundFrame(screenWidth, screenHeight);
  const scale = Math.min(1, (screenWidth - SIDE_MARGINS) / frame.whiteWidth);
  const panel = { width: frame.whiteWidth * scale, height: frame.whiteHeight * scale };
  const card = {
    width: frame.width * scale,
    height: frame.height * scale,
    borderRadius: frame.radius * scale,
  };
  return {
    scale,
    panel,
    card,
    /** Above the cards, for what is said of the one in view. */
    cardTop: frame.grayTop * scale,
    /** Beside the first and the last card, which can then stand in the middle. */
    inset: Math.max(0, (panel.width - card.width) / 2),
    gap: GAP,
    step: card.width + GAP,
  };
}

export type BackgroundsLayout = ReturnType<typeof getBackgroundsLayout>;
