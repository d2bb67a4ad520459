import { useEffect, type RefObject } from 'react';
import type { View } from 'react-native';

const DRAG_DISTANCE = 10;

/**
 * Keeps the mouse's two meanings apart: marking text in a field does not drag the sheet, and a
 * drag that happens to begin on a button does not press it.
 */
export function useSheetPointer(sheet: RefObject<View | null>) {
  useEffect(() => {
    const element = sheet.current as unknown as HTMLElement;
    let start = { x: 0, y: 0 };
    const down = (event: PointerEvent) => {
      start = { x: event.clientX, y: event.clientY };
      if ((event.target as Element).closest('input, textarea')) event.stopPropagation();
    };
    const click = (event: MouseEvent) => {
      // A press by keyboard has no place and no detail.
      if (event.detail === 0) return;
      const moved = Math.hypot(event.clientX - start.x, event.clientY - start.y);
      if (moved > DRAG_DISTANCE) event.stopPropagation();
    };
    element.addEventListener('pointerdown', down, true);
    element.addEventListener('click', click, true);
    return () => {
      element.removeEventListener('pointerdown', down, true);
      element.removeEventListener('click', click, true);
    };
  }, [sheet]);
}
