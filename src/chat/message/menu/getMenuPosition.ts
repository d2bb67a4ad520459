export const MENU_WIDTH = 250;
export const MENU_ENTRY_HEIGHT = 40;
/** Padding above and below the menu's buttons, in points. */
export const MENU_PADDING = 10;
const MIN_MENU_HEIGHT = 60;
const SCREEN_MARGIN = 12;

interface Size {
  width: number;
  height: number;
}

/**
 * Returns the height of the menu and its position: above the centre of the bubble, or below the
 * bubble if there is not enough space above.
 */
export function getMenuPosition(
  anchor: { x: number; y: number },
  screen: Size,
  entryCount: number,
): { left: number; top: number; height: number } {
  const height = Math.max(entryCount * MENU_ENTRY_HEIGHT + 2 * MENU_PADDING, MIN_MENU_HEIGHT);
  const clampToScreen = (start: number, availableSpace: number) =>
    Math.max(SCREEN_MARGIN, Math.min(start, availableSpace - SCREEN_MARGIN));
  const isAbove = anchor.y >= height + 2 * SCREEN_MARGIN;
  return {
    height,
    left: clampToScreen(anchor.x - MENU_WIDTH / 2, screen.width - MENU_WIDTH),
    top: clampToScreen(
      isAbove ? anchor.y - height - SCREEN_MARGIN : anchor.y + SCREEN_MARGIN,
      screen.height - height,
    ),
  };
}
