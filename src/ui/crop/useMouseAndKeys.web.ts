import { useEffect, useEffectEvent, type RefObject } from 'react';
import type { View } from 'react-native';
import type { Nudge } from './nudge';

const STEP = 10;
const ZOOM_STEP = 1.1;

/** The picture goes where the arrow points. */
const KEYS: Partial<Record<string, Parameters<Nudge>>> = {
  ArrowLeft: [1, -STEP, 0],
  ArrowRight: [1, STEP, 0],
  ArrowUp: [1, 0, -STEP],
  ArrowDown: [1, 0, STEP],
  '+': [ZOOM_STEP, 0, 0],
  '=': [ZOOM_STEP, 0, 0],
  '-': [1 / ZOOM_STEP, 0, 0],
};

/** A wheel's notch is some 100 pixels; two fingers on a trackpad pinch in far smaller steps. */
const zoomOf = ({ deltaY, deltaMode, ctrlKey }: WheelEvent): number => {
  const pixels = deltaMode === WheelEvent.DOM_DELTA_LINE ? deltaY * 33 : deltaY;
  return Math.exp(-pixels * (ctrlKey ? 0.01 : 0.0015));
};

/** Wheel and trackpad zoom the picture, arrow keys move it, "+" and "-" zoom. */
export function useMouseAndKeys(area: RefObject<View | null>, nudge: Nudge): void {
  const turn = useEffectEvent((event: WheelEvent) => {
    event.preventDefault();
    nudge(zoomOf(event), 0, 0);
  });
  const press = useEffectEvent((event: KeyboardEvent) => {
    const step = KEYS[event.key];
    // Together with these the keys belong to the browser.
    if (!step || event.ctrlKey || event.metaKey || event.altKey) return;
    event.preventDefault();
    nudge(...step);
  });

  useEffect(() => {
    const element = area.current as unknown as HTMLElement;
    const hearWheel = (event: WheelEvent) => turn(event);
    const hearKey = (event: KeyboardEvent) => press(event);
    // The browser would zoom the page, unless it is told at once not to.
    element.addEventListener('wheel', hearWheel, { passive: false });
    document.addEventListener('keydown', hearKey);
    return () => {
      element.removeEventListener('wheel', hearWheel);
      document.removeEventListener('keydown', hearKey);
    };
  }, [area]);
}
