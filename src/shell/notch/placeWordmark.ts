import { WORDMARK } from './Wordmark';

const LEAST_WIDTH = 50;
const LIFT = 4;

interface WordmarkPlace {
  width: number;
  height: number;
  top: number;
}

/** As large as the window allows, a little above the middle of the room beside the notch. */
export function placeWordmark(windowWidth: number, topInset: number): WordmarkPlace {
  const width = Math.min(WORDMARK.width, Math.max(LEAST_WIDTH, Math.round(windowWidth * 0.15)));
  const height = Math.round((width * WORDMARK.height) / WORDMARK.width);
  return { width, height, top: Math.max(1, Math.round((topInset - height) / 2) - LIFT) };
}
