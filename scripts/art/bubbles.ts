import { THEME_TO_BUBBLE_CODE_FOLDER } from '../../src/ui/bubbles/bubbleThemes';
import { picture } from './picture';
import { cropPixels, type Pixels } from './png/pixels';
import { embedSvg } from './shapes';

export const bubbles = Object.entries(THEME_TO_BUBBLE_CODE_FOLDER).flatMap(([theme, folder]) =>
  ['role', 'user'].map((side) => {
    const height = theme === 'mid-autumn-festival' ? 63 : 60;
    const drawing = embedSvg(`bubbles/${theme}-${side}`, 0, 0, 60, height);
    return picture(`images/chat-bubbles/${folder}/${side}`, [60, height], drawing);
  }),
);

/**
 * Cuts a bubble into 3 × 3 slices, and returns them row by row. The app stretches all slices except
 * the corners.
 */
export function cutBubble(pixels: Pixels): Pixels[] {
  const [width, height] = [pixels.width / 3, pixels.height / 3];
  return [0, 1, 2].flatMap((row) =>
    [0, 1, 2].map((column) => cropPixels(pixels, column * width, row * height, width, height)),
  );
}
