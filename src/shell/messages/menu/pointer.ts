import type { GestureResponderEvent, NativeTouchEvent } from 'react-native';

export interface ScreenPoint {
  x: number;
  y: number;
}

type Open = (point: ScreenPoint) => void;

const toPoint = ({ nativeEvent }: GestureResponderEvent): ScreenPoint => ({
  x: nativeEvent.pageX,
  y: nativeEvent.pageY,
});

/** Browsers make a click of the finger's release, which would meet the menu that came under it. */
function ignoreRelease({ type }: NativeTouchEvent & { type?: string }): void {
  if (type !== 'touchstart') return;
  const ignore = (release: TouchEvent) => release.preventDefault();
  window.addEventListener('touchend', ignore, { capture: true, once: true });
}

/**
 * Opens a menu by a long press, and in the browser also by the right mouse button and the
 * keyboard's menu key, which all say where.
 */
export function menuGestures(open: Open) {
  const browserOnly: object = {
    onContextMenu(event: GestureResponderEvent) {
      event.preventDefault();
      open(toPoint(event));
    },
  };
  return {
    onLongPress(event: GestureResponderEvent) {
      ignoreRelease(event.nativeEvent);
      open(toPoint(event));
    },
    ...browserOnly,
  };
}
