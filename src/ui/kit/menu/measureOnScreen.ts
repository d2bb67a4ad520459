import type { View } from 'react-native';

export interface ScreenFrame {
  x: number;
  y: number;
  width: number;
  height: number;
}

type Measured = Pick<View, 'measure' | 'measureInWindow'>;

/**
 * Tells where a view is, counted from the screen's corner as touches and dialogs are. Android's
 * `measureInWindow` leaves out the status bar.
 */
export const measureOnScreen = (view: Measured, tell: (frame: ScreenFrame) => void): void =>
  view.measure((_x, _y, width, height, x, y) => tell({ x, y, width, height }));
