import { now, setImmediate } from './node';
import { CORNER, type Point, type View } from './View';
import type { ViewTree } from './ViewTree';
import type { Node as Box } from './yoga';

/** In milliseconds: a finger that comes this soon after a list has moved only stops it. */
const STOPS = 50;

interface Row {
  tag: number;
  top: number;
  bottom: number;
}

/** How far something may be scrolled, and what is in it. */
interface Content {
  size: { width: number; height: number };
  window: { width: number; height: number };
  rows: Row[];
  /** What may be scrolled beyond the end, to bring it above the keyboard. */
  foot: number;
}

/** It tells the Android list within it of its foot. An iPhone's list knows its own. */
const FRAME = 'ClippingScrollViewDecoratorView';

const isScroller = ({ name }: View): boolean => name.endsWith('ScrollView');

/** How far lists are scrolled: by a finger, by the app, and by the system itself. */
export function createScrolling(tree: ViewTree) {
  const places = new Map<number, Point>();
  const contents = new Map<number, Content>();
  const feet = new Map<number, number>();
  let movedAt = -Infinity;

  const scrolledTo = ({ tag, props }: View): Point =>
    places.get(tag) ?? props.contentOffset ?? CORNER;

  function tell(view: View): void {
    const { size, window } = contents.get(view.tag)!;
    const event = {
      contentOffset: scrolledTo(view),
      contentSize: size,
      layoutMeasurement: window,
      contentInset: { top: 0, left: 0, bottom: 0, right: 0 },
      zoomScale: 1,
      // Otherwise a list that moves by itself would take the finger away from what it holds.
      responderIgnoreScroll: true,
    };
    setImmediate(() => {
      tree.send(view, 'topScroll', event);
      tree.send(view, 'topMomentumScrollEnd', event);
      movedAt = now();
    });
  }

  /** Nothing can be scrolled past its end. */
  function moveTo(view: View, { x, y }: Point): void {
    const { size, window, foot } = contents.get(view.tag)!;
    places.set(view.tag, {
      x: Math.max(0, Math.min(x, size.width - window.width)),
      y: Math.max(0, Math.min(y, size.height + foot - window.height)),
    });
  }

  /** By how much the first row in view has moved within a list that keeps it in view. */
  function driftOf({ tag, props }: View, rows: Row[], from: Point): number {
    const { minIndexForVisible } = props.maintainVisibleContentPosition ?? {};
    if (minIndexForVisible === undefined) return 0;
    const before = contents.get(tag)?.rows.slice(minIndexForVisible) ?? [];
    const held = before.find(({ bottom }) => bottom > from.y) ?? before.at(-1);
    const row = rows.find((one) => one.tag === held?.tag);
    return held && row ? row.top - held.top : 0;
  }

  /** What was laid out anew finds its place, and answers how far it is scrolled. */
  function settle(view: View, box: Box): Point {
    // An iPhone's list has its sign of loading before its content.
    const inner = view.children.at(-1);
    if (view.name === FRAME && inner) feet.set(inner.tag, view.props.contentInsetBottom ?? 0);
    if (!isScroller(view) || !inner) return CORNER;
    const content = box.getChild(view.children.length - 1);
    const rows = inner.children.map(({ tag }, index) => {
      const { top, height } = content.getChild(index).getComputedLayout();
      return { tag, top, bottom: top + height };
    });
    const from = scrolledTo(view);
    const drift = driftOf(view, rows, from);
    const [window, size] = [box.getComputedLayout(), content.getComputedLayout()];
    const foot = view.props.contentInset?.bottom ?? feet.get(view.tag) ?? 0;
    contents.set(view.tag, { size, window, rows, foot });
    moveTo(view, { x: from.x, y: from.y + drift });
    const place = scrolledTo(view);
    if (place.x !== from.x || place.y !== from.y) tell(view);
    return place;
  }

  return {
    settle,
    scrolledTo,
    scroll(view: View, to: Point): void {
      if (!contents.has(view.tag)) return;
      moveTo(view, to);
      tell(view);
    },
    hasJustScrolled: (): boolean => now() - movedAt < STOPS,
  };
}
