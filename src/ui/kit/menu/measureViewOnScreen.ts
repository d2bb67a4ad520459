import type { View } from 'react-native';

export interface ScreenFrame {
  x: number;
  y: number;
  width: number;
  height: number;
}

/**
 * Passes the view's position and size to the callback. The position is relative to the window, like
 * the positions of touches and modals.
 */
export const measureViewOnScreen = (
  view: Pick<View, 'measureInWindow'>,
  onMeasured: (frame: ScreenFrame) => void,
): void => view.measureInWindow((x, y, width, height) => onMeasured({ x, y, width, height }));
