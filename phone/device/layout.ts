import { setImmediate } from './node';
import { simulateScrolling } from './scrolling';
import {
  ORIGIN_POINT,
  SAFE_AREA_INSETS,
  SCREEN_SIZE,
  isInputView,
  isTextView,
  isWindowView,
  type ViewFrame,
  type Point,
  type SimulatedView,
} from './SimulatedView';
import type { ViewTree } from './ViewTree';
import type { LayoutNodeFactory, Node as Box } from './yoga';

type Size = Pick<ViewFrame, 'width' | 'height'>;
export type TextMeasurer = (view: SimulatedView, maxWidth: number) => Size;

const IMAGE_LOAD_EVENT = {
  cacheType: 'none',
  source: { url: '', width: 100, height: 100, mediaType: 'image/png', isAnimated: false },
};

/** Returns how far a transform has moved a view. */
function getTransformOffset({ props }: SimulatedView): Point {
  const moved = { x: 0, y: 0 };
  if (!Array.isArray(props.transform)) return moved;
  for (const { translateX = 0, translateY = 0 } of props.transform) {
    if (typeof translateX === 'number') moved.x += translateX;
    if (typeof translateY === 'number') moved.y += translateY;
  }
  return moved;
}

const isSameFrame = (one: ViewFrame | undefined, other: ViewFrame): boolean =>
  !!one &&
  one.x === other.x &&
  one.y === other.y &&
  one.width === other.width &&
  one.height === other.height;

/** Returns the size of a box without padding and border. */
function getInnerSize(box: Box): Size {
  const { width, height } = box.getComputedLayout();
  const edge = (side: number) => box.getComputedPadding(side) + box.getComputedBorder(side);
  return { width: width - edge(0) - edge(2), height: height - edge(1) - edge(3) };
}

/**
 * Computes the position of each view with Yoga, React Native's own layout engine. Only the sizes of
 * texts are estimates.
 */
export function simulateLayout(tree: ViewTree, yoga: LayoutNodeFactory, measureText: TextMeasurer) {
  const scrolling = simulateScrolling(tree);
  const availableSizes = new WeakMap<SimulatedView, Size>();
  let isUpToDate = false;
  let pendingEvents: (() => void)[] = [];

  function build(view: SimulatedView): Box {
    const box = yoga.box(view.props, isWindowView(view) ? SCREEN_SIZE : undefined, view.name);
    if (isTextView(view)) {
      // Round the height up to whole pixels, as React Native does. The simulated screen has three
      // pixels per point.
      box.setMeasureFunc((maxWidth, widthMode, maxHeight, heightMode) => {
        const { width, height } = measureText(view, widthMode === 0 ? Infinity : maxWidth);
        const whole = Math.ceil(height * 3) / 3;
        return { width, height: [whole, maxHeight, Math.min(whole, maxHeight)][heightMode]! };
      });
    } else if (isInputView(view)) {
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

  /** Sends the events that a view gets after its first layout, or after its layout has changed. */
  function sendLayoutEvents(
    view: SimulatedView,
    before: ViewFrame | undefined,
    layout: ViewFrame,
  ): void {
    const addEvent = (type: string, event: object) =>
      pendingEvents.push(() => tree.sendEvent(view, type, event));
    if (view.props.onLayout && !isSameFrame(before, view.frame!)) addEvent('topLayout', { layout });
    if (before) return;
    if (view.name === 'ViewManagerAdapter_ExpoImage') {
      addEvent('topLoad', IMAGE_LOAD_EVENT);
      addEvent('topDisplay', {});
    }
    if (view.name === 'RNCSafeAreaProvider') {
      addEvent('topInsetsChange', {
        insets: SAFE_AREA_INSETS,
        frame: { x: 0, y: 0, ...SCREEN_SIZE },
      });
    }
  }

  function applyLayout(
    view: SimulatedView,
    box: Box,
    { x: left, y: parentTop }: Point,
    parent: Point,
  ): void {
    const { left: x, top: y, width, height } = box.getComputedLayout();
    const before = view.frame;
    if (isWindowView(view)) [left, parentTop] = [-x, -y];
    const moved = getTransformOffset(view);
    const frame = { x: left + x + moved.x, y: parentTop + y + moved.y, width, height };
    const laidOut = { x: parent.x + x, y: parent.y + y };
    Object.assign(view, { frame, layoutPosition: laidOut });
    sendLayoutEvents(view, before, { x, y, width, height });
    if (isTextView(view)) {
      availableSizes.set(view, getInnerSize(box));
      return applyFrameToNestedTexts(view, frame);
    }
    const from = scrolling.settle(view, box);
    const corner = { x: frame.x - from.x, y: frame.y - from.y };
    view.children.forEach((child, index) =>
      applyLayout(child, box.getChild(index), corner, laidOut),
    );
  }

  /**
   * Gives nested texts the frame of the text that contains them, because their own positions are
   * unknown.
   */
  function applyFrameToNestedTexts(text: SimulatedView, frame: ViewFrame): void {
    for (const word of text.children) {
      word.frame = frame;
      applyFrameToNestedTexts(word, frame);
    }
  }

  function layOut(): void {
    if (isUpToDate) return;
    isUpToDate = true;
    for (const views of tree.roots.values()) {
      const top = yoga.box(SCREEN_SIZE);
      views.forEach((view, index) => top.insertChild(build(view), index));
      top.calculateLayout(SCREEN_SIZE.width, SCREEN_SIZE.height);
      views.forEach((view, index) =>
        applyLayout(view, top.getChild(index), ORIGIN_POINT, ORIGIN_POINT),
      );
      top.freeRecursive();
    }
    const events = pendingEvents;
    pendingEvents = [];
    // Send the events after React has finished the commit. Before that, lists cannot measure
    // themselves.
    if (events.length > 0) setImmediate(() => events.forEach((send) => send()));
  }

  const frameOf = (view: SimulatedView): ViewFrame => {
    layOut();
    return tree.current(view).frame ?? { x: 0, y: 0, width: 0, height: 0 };
  };

  function scroll(list: SimulatedView, to: Point): void {
    layOut();
    scrolling.scroll(tree.current(list), to);
    isUpToDate = false;
  }

  return {
    frameOf,
    /** Returns the size of a text's frame without padding and border. */
    getAvailableSize: (text: SimulatedView): Size | undefined => availableSizes.get(text),
    layOut,
    scroll,
    hasJustScrolled: scrolling.hasJustScrolled,
    getScrollOffset: scrolling.getScrollOffset,
    /** Marks the layout as outdated, so that the next query computes it again. */
    invalidate: () => void (isUpToDate = false),
  };
}

export type Layout = ReturnType<typeof simulateLayout>;
