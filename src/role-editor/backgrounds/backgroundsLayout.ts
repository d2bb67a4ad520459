import { getRoleBackgroundFrame } from '../crop/backgroundFrame';

const BACKGROUND_CARD_GAP = 12;
const SIDE_MARGINS = 32;

/** Returns the sizes of the panel and its cards in points, scaled to the screen. */
export function getBackgroundPanelLayout(screenWidth: number, screenHeight: number) {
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
    /** The space above the cards, which contains the cover label. */
    cardTop: frame.grayTop * scale,
    /** The padding at both ends of the row, so that the first and the last card can be centred. */
    inset: Math.max(0, (panel.width - card.width) / 2),
    gap: BACKGROUND_CARD_GAP,
    step: card.width + BACKGROUND_CARD_GAP,
  };
}

export type BackgroundPanelLayout = ReturnType<typeof getBackgroundPanelLayout>;
