import type { View } from 'react-native';

export interface ScreenFrame {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Tells where a view is, counted from the window's corner. Browsers move views in ways that `measure` misses. */
export const measureOnScreen = (
  view: Pick<View, 'measure' | 'measureInWindow'>,
  tell: (frame: ScreenFrame) => void,
): void => view.measureInWindow((x, y, width, height) => tell({ x, y, width, height }));
