import { useMemo, useRef } from 'react';
import type { GestureResponderEvent } from 'react-native';
import { openMenuAtPress, type MenuOpener } from './openMenuAtPress';

/**
 * Returns props for a view that opens a menu on a long press. In browsers, the right mouse button
 * and the keyboard's menu key open the menu, too.
 */
export function useMenuGestures(openMenu: MenuOpener) {
  // The event of a long press does not contain the view, so store the view when the touch begins.
  const touchedView = useRef<GestureResponderEvent['currentTarget']>(null);
  return useMemo(
    () => ({
      onTouchStart({ currentTarget }: GestureResponderEvent) {
        touchedView.current = currentTarget;
      },
      onLongPress({ nativeEvent }: GestureResponderEvent) {
        openMenuAtPress(nativeEvent, touchedView.current, openMenu);
      },
    }),
    [openMenu],
  );
}
