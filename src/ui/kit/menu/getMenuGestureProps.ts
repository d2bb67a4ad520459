import type { GestureResponderEvent, NativeTouchEvent } from 'react-native';
import { measureViewOnScreen, type ScreenFrame } from './measureViewOnScreen';

/**
 * The position of a press in the window, and the position and size of the pressed view, in points.
 */
export interface PressPoint {
  x: number;
  y: number;
  target?: ScreenFrame;
}

type MenuOpener = (point: PressPoint) => void;

/**
 * The view that each touch has pressed. On phones, the event of a long press does not contain the
 * view, so the view is stored when the touch begins. If several nested views have a menu, the
 * innermost view is stored.
 */
const touchedViewByEvent = new WeakMap<object, GestureResponderEvent['currentTarget']>();

function openMenuAtPress(
  { nativeEvent, currentTarget }: GestureResponderEvent,
  openMenu: MenuOpener,
): void {
  const point = { x: nativeEvent.pageX, y: nativeEvent.pageY };
  const view = currentTarget ?? touchedViewByEvent.get(nativeEvent);
  if (view) measureViewOnScreen(view, (target) => openMenu({ ...point, target }));
  else openMenu(point);
}

/**
 * Ignores the click that browsers send when the finger lifts. That click would press an item of the
 * menu that has just opened.
 */
function ignoreNextClick({ type }: NativeTouchEvent & { type?: string }): void {
  if (type !== 'touchstart') return;
  const preventClick = (event: TouchEvent) => event.preventDefault();
  window.addEventListener('touchend', preventClick, { capture: true, once: true });
}

/**
 * Returns props for a view that opens a menu by a long press. In browsers, the right mouse button
 * and the keyboard's menu key open the menu, too.
 */
export function getMenuGestureProps(openMenu: MenuOpener) {
  // Typed as `object`, because React Native's types do not contain `onContextMenu`.
  const browserOnly: object = {
    onContextMenu(event: GestureResponderEvent) {
      event.preventDefault();
      openMenuAtPress(event, openMenu);
    },
  };
  return {
    onTouchStart({ nativeEvent, currentTarget }: GestureResponderEvent) {
      if (!touchedViewByEvent.has(nativeEvent)) touchedViewByEvent.set(nativeEvent, currentTarget);
    },
    onLongPress(event: GestureResponderEvent) {
      ignoreNextClick(event.nativeEvent);
      openMenuAtPress(event, openMenu);
    },
    ...browserOnly,
  };
}
