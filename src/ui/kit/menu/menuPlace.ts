import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useWindowDimensions } from 'react-native';
import type { ScreenPoint } from './menuGestures';

export const ITEM_HEIGHT = 48;
const WIDTH = 232;
const MARGIN = 10;
const GAP = 12;

/** Where the menu is, whole on the screen, and the lifted copy of what was pressed, if there is one. */
export function useMenuPlace({ x, y, target }: ScreenPoint, itemCount: number, lifts: boolean) {
  const window = useWindowDimensions();
  const insets = useSafeAreaInsets();
  const height = itemCount * ITEM_HEIGHT;
  const lowest = window.height - insets.bottom - MARGIN - height;
  const fit = (start: number, most: number) => Math.max(MARGIN, Math.min(start, most));

  if (!lifts || !target) {
    const left = fit(x, window.width - WIDTH - MARGIN);
    return { menu: { left, top: fit(y, lowest), width: WIDTH } };
  }
  // What was pressed near the lower edge moves up, so that its menu has room below it.
  const top = fit(target.y, lowest - GAP - target.height);
  const right = window.width - target.x - target.width + MARGIN;
  return {
    menu: { right, top: top + target.height + GAP, width: WIDTH },
    lifted: { left: target.x + MARGIN, top, width: target.width - 2 * MARGIN },
  };
}
