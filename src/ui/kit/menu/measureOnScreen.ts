import type { View } from 'react-native';

export interface ScreenFrame {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Tells where a view is, counted from the window's corner as touches and dialogs are. */
export const measureOnScreen = (
  view: Pick<View, 'measureInWindow'>,
  tell: (frame: ScreenFrame) => void,
): void => view.measureInWindow((x, y, width, height) => tell({ x, y, width, height }));
