import { setImmediate } from './node';
import { createScrolling } from './scrolling';
import {
  CORNER,
  INSETS,
  SIZE,
  isInput,
  isText,
  isWindow,
  type Frame,
  type Point,
  type View,
} from './View';
import type { ViewTree } from './ViewTree';
import type { Node as Box, Yoga } from './yoga';

type Size = Pick<Frame, 'width' | 'height'>;
export type Measure = (view: View, most: number) => Size;

const LOADED = {
  cacheType: 'none',
  source: { url: '', width: 100, height: 100, mediaType: 'image/png', isAnimated: false },
};

/** Returns how far a transform has moved a view. */
function movedBy({ props }: View): Point {
  const moved = { x: 0, y: 0 };
  if (!Array.isArray(props.transform)) return moved;
  for (const { translateX = 0, translateY = 0 } of props.transform) {
    if (typeof translateX === 'number') moved.x += translateX;
    if (typeof translateY === 'number') moved.y += translateY;
  }
  return moved;
}

const isSame = (one: Frame | undefined, other: Frame): boolean =>
  !!one &&
  one.x === other.x &&
  one.y === other.y &&
  one.width === other.width &&
  one.height === other.height;

/** Returns the size without padding and border. */
function innerSize(box: Box): Size {
  const { width, height } = box.getComputedLayout();
  const edge = (side: number) => box.getComputedPadding(side) + box.getComputedBorder(side);
  return { width: width - edge(0) - edge(2), height: height - edge(1) - edge(3) };
}

/**
 * Computes the position of each view with Yoga, React Native's own layout engine. Only the sizes of
 * texts are estimates.
 */
export function createLayout(tree: ViewTree, yoga: Yoga, measureText: Measure) {
  const scrolling = createScrolling(tree);
  const rooms = new WeakMap<View, Size>();
  let isStanding = false;
  let waiting: (() => void)[] = [];

  function build(view: View): Box {
    const box = yoga.box(view.props, isWindow(view) ? SIZE : undefined, view.name);
    if (isText(view)) {
      // Like React Native, round the height up to whole pixels and limit it to the available
      // height.
      box.setMeasureFunc((most, widthMode, room, roomMode) => {
        const { width, height } = measureText(view, widthMode === 0 ? Infinity : most);
        const whole = Math.ceil(height * 3) / 3;
        return { width, height: [whole, room, Math.min(whole, room)][roomMode]! };
      });
    } else if (isInput(view)) {
      const props = { text: `${view.props.text || view.props.placeholder || ''} ` };
      const text = { tag: 0, name: 'RCTRawText', props, handle: {}, children: [] };
      box.setMeasureFunc((width) => ({
        width: Number.isFinite(width) ? width : 100,
        height: measureText({ ...view, children: [text] }, view.props.multiline ? width : Infinity)
          .height,
      }));
    } else if (/Switch$/.test(view.name)) {
      box.setMeasureFunc(() => ({ width: 51, height: 31 }));
    } else {
      view.children.forEach((child, index) => box.insertChild(build(child), index));
    }
    return box;
  }

  /** Sends the events that follow a view's first or changed layout. */
  function announce(view: View, before: Frame | undefined, layout: Frame): void {
    const tell = (type: string, event: object) => waiting.push(() => tree.send(view, type, event));
    if (view.props.onLayout && !isSame(before, view.frame!)) tell('topLayout', { layout });
    if (before) return;
    if (view.name === 'ViewManagerAdapter_ExpoImage') {
      tell('topLoad', LOADED);
      tell('topDisplay', {});
    }
    if (view.name === 'RNCSafeAreaProvider') {
      tell('topInsetsChange', { insets: INSETS, frame: { x: 0, y: 0, ...SIZE } });
    }
  }

  function place(view: View, box: Box, { x: left, y: above }: Point, parent: Point): void {
    const { left: x, top: y, width, height } = box.getComputedLayout();
    const before = view.frame;
    if (isWindow(view)) [left, above] = [-x, -y];
    const moved = movedBy(view);
    const frame = { x: left + x + moved.x, y: above + y + moved.y, width, height };
    const laidOut = { x: parent.x + x, y: parent.y + y };
    Object.assign(view, { frame, laidOut });
    announce(view, before, { x, y, width, height });
    if (isText(view)) {
      rooms.set(view, innerSize(box));
      return placeWords(view, frame);
    }
    const from = scrolling.settle(view, box);
    const corner = { x: frame.x - from.x, y: frame.y - from.y };
    view.children.forEach((child, index) => place(child, box.getChild(index), corner, laidOut));
  }

  /** The position of a nested text is unknown, so use the frame of the whole text. */
  function placeWords(text: View, frame: Frame): void {
    for (const word of text.children) {
      word.frame = frame;
      placeWords(word, frame);
    }
  }

  function layOut(): void {
    if (isStanding) return;
    isStanding = true;
    for (const views of tree.roots.values()) {
      const top = yoga.box(SIZE);
      views.forEach((view, index) => top.insertChild(build(view), index));
      top.calculateLayout(SIZE.width, SIZE.height);
      views.forEach((view, index) => place(view, top.getChild(index), CORNER, CORNER));
      top.freeRecursive();
    }
    const events = waiting;
    waiting = [];
    // Lists cannot measure themselves before React has finished the commit.
    if (events.length > 0) setImmediate(() => events.forEach((send) => send()));
  }

  const frameOf = (view: View): Frame => {
    layOut();
    return tree.current(view).frame ?? { x: 0, y: 0, width: 0, height: 0 };
  };

  function scroll(list: View, to: Point): void {
    layOut();
    scrolling.scroll(tree.current(list), to);
    isStanding = false;
  }

  return {
    frameOf,
    /** Returns the space that a text has for its lines. */
    getAvailableSize: (text: View): Size | undefined => rooms.get(text),
    layOut,
    scroll,
    hasJustScrolled: scrolling.hasJustScrolled,
    getScrollOffset: scrolling.getScrollOffset,
    /** Marks the layout as outdated, so that the next query computes it again. */
    invalidate: () => void (isStanding = false),
  };
}

export type Layout = ReturnType<typeof createLayout>;
