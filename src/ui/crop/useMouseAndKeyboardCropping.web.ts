import { useEffect, useEffectEvent, type RefObject } from 'react';
import type { View } from 'react-native';
import type { ImageMove } from './cropPosition';

const MOVE_STEP = 10;
const ZOOM_STEP = 1.1;

const IMAGE_MOVES_BY_KEYBOARD_KEY: Partial<Record<string, ImageMove>> = {
  ArrowLeft: { x: -MOVE_STEP },
  ArrowRight: { x: MOVE_STEP },
  ArrowUp: { y: -MOVE_STEP },
  ArrowDown: { y: MOVE_STEP },
  '+': { zoom: ZOOM_STEP },
  '=': { zoom: ZOOM_STEP },
  '-': { zoom: 1 / ZOOM_STEP },
};

/** Firefox reports lines instead of pixels for a mouse wheel: three lines per step. */
const PIXELS_PER_WHEEL_LINE = 33;
const WHEEL_ZOOM_PER_PIXEL = 0.0015;
const PINCH_ZOOM_PER_PIXEL = 0.01;
const MAX_PINCH_PIXELS = 15;

/**
 * Converts a wheel event to a zoom factor. One step of a mouse wheel is about 100 pixels. Pinching
 * on a trackpad sends much smaller values, with `ctrlKey` set.
 */
function getWheelZoom({ deltaY, deltaMode, ctrlKey }: WheelEvent): number {
  const pixels = deltaMode === WheelEvent.DOM_DELTA_LINE ? deltaY * PIXELS_PER_WHEEL_LINE : deltaY;
  if (!ctrlKey) return Math.exp(-pixels * WHEEL_ZOOM_PER_PIXEL);
  // If the user holds the Ctrl key and turns a mouse wheel, `pixels` is much larger than for a
  // pinch. Limit the value, so that the image does not zoom too fast.
  const pinchPixels = Math.min(Math.max(pixels, -MAX_PINCH_PIXELS), MAX_PINCH_PIXELS);
  return Math.exp(-pinchPixels * PINCH_ZOOM_PER_PIXEL);
}

/**
 * Lets the user crop an image without a touchscreen. The mouse wheel, the trackpad and the keys "+"
 * and "-" zoom. The arrow keys move the image.
 */
export function useMouseAndKeyboardCropping(
  area: RefObject<View | null>,
  moveImage: (move: ImageMove) => void,
): void {
  const handleWheel = useEffectEvent((event: WheelEvent) => {
    event.preventDefault();
    moveImage({ zoom: getWheelZoom(event) });
  });
  const handleKey = useEffectEvent((event: KeyboardEvent) => {
    const move = IMAGE_MOVES_BY_KEYBOARD_KEY[event.key];
    // Ignore keys with a modifier, because browsers use them for their own shortcuts.
    if (!move || event.ctrlKey || event.metaKey || event.altKey) return;
    event.preventDefault();
    moveImage(move);
  });

  useEffect(() => {
    // On the web, refs contain DOM elements. This ref is never null here, because `CropArea` always
    // renders the element.
    const element = area.current as unknown as HTMLElement;
    const onWheel = (event: WheelEvent) => handleWheel(event);
    const onKeyDown = (event: KeyboardEvent) => handleKey(event);
    // `passive: false` allows `preventDefault`, which keeps the browser from zooming the page.
    element.addEventListener('wheel', onWheel, { passive: false });
    // Listen on the document, because the crop area cannot have the keyboard focus. Screens with a
    // crop area have no text fields or sliders that need these keys.
    document.addEventListener('keydown', onKeyDown);
    return () => {
      element.removeEventListener('wheel', onWheel);
      document.removeEventListener('keydown', onKeyDown);
    };
  }, [area]);
}
