import { now, setImmediate } from './node';
import { ORIGIN_POINT, type Point, type SimulatedView } from './SimulatedView';
import type { ViewTree } from './ViewTree';
import type { Node as Box } from './yoga';

/**
 * A touch on a moving list only stops the list, and presses no button. A list counts as moving for
 * this many milliseconds after its last movement.
 */
const SCROLL_STOP_MS = 50;

interface ListRow {
  tag: number;
  top: number;
  bottom: number;
}

/** The layout of a list: `size` is the whole content, and `window` is the visible part. */
interface ScrollSizes {
  size: { width: number; height: number };
  window: { width: number; height: number };
  rows: ListRow[];
  /**
   * Extra space at the end of the content, which lets the user scroll the content above the
   * keyboard.
   */
  extraSpace: number;
}

/**
 * On Android, this native view wraps a list and adds space at its end, so that the user can scroll
 * the last row above the keyboard. iPhones need no such view, because the list itself has a prop
 * for the space.
 */
const LIST_WRAPPER_VIEW_NAME = 'ClippingScrollViewDecoratorView';

const isScrollView = ({ name }: SimulatedView): boolean => name.endsWith('ScrollView');

export function simulateScrolling(tree: ViewTree) {
  const offsets = new Map<number, Point>();
  const contents = new Map<number, ScrollSizes>();
  const extraSpaces = new Map<number, number>();
  let movedAt = -Infinity;

  const getScrollOffset = ({ tag, props }: SimulatedView): Point =>
    offsets.get(tag) ?? props.contentOffset ?? ORIGIN_POINT;

  function sendScrollEvents(view: SimulatedView): void {
    const { size, window } = contents.get(view.tag)!;
    const event = {
      contentOffset: getScrollOffset(view),
      contentSize: size,
      layoutMeasurement: window,
      contentInset: { top: 0, left: 0, bottom: 0, right: 0 },
      zoomScale: 1,
      // Without this flag, a moving list would cancel the current touch.
      responderIgnoreScroll: true,
    };
    setImmediate(() => {
      tree.sendEvent(view, 'topScroll', event);
      tree.sendEvent(view, 'topMomentumScrollEnd', event);
      movedAt = now();
    });
  }

  /** Scrolls a list to a position, but not beyond the ends of its content. */
  function moveTo(view: SimulatedView, { x, y }: Point): void {
    const { size, window, extraSpace } = contents.get(view.tag)!;
    offsets.set(view.tag, {
      x: Math.max(0, Math.min(x, size.width - window.width)),
      y: Math.max(0, Math.min(y, size.height + extraSpace - window.height)),
    });
  }

  /**
   * Returns how far the first visible row has moved because the content has changed. The list then
   * scrolls by this distance, so that the row stays in place on the screen.
   */
  function getRowMovement({ tag, props }: SimulatedView, rows: ListRow[], from: Point): number {
    const { minIndexForVisible } = props.maintainVisibleContentPosition ?? {};
    if (minIndexForVisible === undefined) return 0;
    const before = contents.get(tag)?.rows.slice(minIndexForVisible) ?? [];
    const rowToKeep = before.find(({ bottom }) => bottom > from.y) ?? before.at(-1);
    const row = rows.find((one) => one.tag === rowToKeep?.tag);
    return rowToKeep && row ? row.top - rowToKeep.top : 0;
  }

  /** Updates the scroll position after a layout and returns it. */
  function updateAfterLayout(view: SimulatedView, box: Box): Point {
    // Use the last child as the content, because an iPhone's list has its refresh indicator before
    // the content.
    const inner = view.children.at(-1);
    if (view.name === LIST_WRAPPER_VIEW_NAME && inner)
      extraSpaces.set(inner.tag, view.props.contentInsetBottom ?? 0);
    if (!isScrollView(view) || !inner) return ORIGIN_POINT;
    const content = box.getChild(view.children.length - 1);
    const rows = inner.children.map(({ tag }, index) => {
      const { top, height } = content.getChild(index).getComputedLayout();
      return { tag, top, bottom: top + height };
    });
    const from = getScrollOffset(view);
    const rowMovement = getRowMovement(view, rows, from);
    const [window, size] = [box.getComputedLayout(), content.getComputedLayout()];
    const extraSpace = view.props.contentInset?.bottom ?? extraSpaces.get(view.tag) ?? 0;
    contents.set(view.tag, { size, window, rows, extraSpace });
    moveTo(view, { x: from.x, y: from.y + rowMovement });
    const place = getScrollOffset(view);
    if (place.x !== from.x || place.y !== from.y) sendScrollEvents(view);
    return place;
  }

  return {
    settle: updateAfterLayout,
    getScrollOffset,
    scroll(view: SimulatedView, to: Point): void {
      if (!contents.has(view.tag)) return;
      moveTo(view, to);
      sendScrollEvents(view);
    },
    hasJustScrolled: (): boolean => now() - movedAt < SCROLL_STOP_MS,
  };
}
