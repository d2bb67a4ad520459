import type { NativeTouchEvent, View } from 'react-native';
import { measureViewOnScreen, type ScreenFrame } from './measureViewOnScreen';

/**
 * The position of a press in the window, and the position and size of the pressed view, in points.
 */
export interface PressPoint {
  x: number;
  y: number;
  /** Undefined if the pressed view is unknown. */
  target?: ScreenFrame;
}

export type MenuOpener = (press: PressPoint) => void;

export function openMenuAtPress(
  { pageX: x, pageY: y }: NativeTouchEvent,
  pressedView: Pick<View, 'measureInWindow'> | null,
  openMenu: MenuOpener,
): void {
  if (pressedView) measureViewOnScreen(pressedView, (target) => openMenu({ x, y, target }));
  else openMenu({ x, y });
}
