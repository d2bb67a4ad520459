import { now, setImmediate } from './node';
import {
  INSETS,
  SIZE,
  isInput,
  isText,
  isWindow,
  textOf,
  type Frame,
  type Point,
  type View,
} from './View';
import type { ViewTree } from './ViewTree';
import type { Node as Box, Yoga } from './yoga';

export type Measure = (view: View, most: number) => { width: number; height: number };

/** In milliseconds: a finger that comes this soon after a list has moved only stops it. */
const STOPS = 50;

const LETTER = 0.55;
const WIDE = /[\u1100-\u115f\u2e80-\u9fff\uac00-\ud7a3\uf900-\ufaff\uff00-\uff60]/g;

const fontSizeOf = (view: View): number =>
  view.props.fontSize ?? view.children.map(fontSizeOf).find(Boolean) ?? 14;

const guessText: Measure = (view, most) => {
  const size = fontSizeOf(view);
  const line = view.props.lineHeight ?? size * 1.2;
  const widths = textOf(view)
    .split('\n')
    .map((part) => (part.length * LETTER + (part.match(WIDE)?.length ?? 0) * 0.45) * size);
  const lines = widths.reduce((sum, width) => sum + Math.max(1, Math.ceil(width / most)), 0);
  const shown = Math.min(lines, view.props.numberOfLines || lines);
  return { width: Math.min(most, Math.max(...widths)), height: shown * line };
};

const LOADED = {
  cacheType: 'none',
  source: { url: '', width: 100, height: 100, mediaType: 'image/png', isAnimated: false },
};

/** How far an animation or a style has moved a view from its place. */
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

/** Where each view stands: worked out by the phone's own layout engine, only the letters are a guess. */
export function createLayout(tree: ViewTree, yoga: Yoga, measureText: Measure = guessText) {
  const scrolled = new Map<number, Point>();
  let isStanding = false;
  let movedAt = -Infinity;
  let waiting: (() => void)[] = [];

  function build(view: View): Box {
    const box = yoga.box(view.props, isWindow(view) ? SIZE : undefined, view.name);
    if (isText(view)) {
      box.setMeasureFunc((width, mode) => measureText(view, mode === 0 ? Infinity : width));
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

  /** What the system tells of a view that has got its place. */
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

  function place(view: View, box: Box, left: number, above: number): void {
    const { left: x, top: y, width, height } = box.getComputedLayout();
    const before = view.frame;
    if (isWindow(view)) [left, above] = [-x, -y];
    const moved = movedBy(view);
    view.frame = { x: left + x + moved.x, y: above + y + moved.y, width, height };
    announce(view, before, { x, y, width, height });
    if (isText(view)) return placeWords(view, view.frame);
    const from = scrolled.get(view.tag) ?? view.props.contentOffset ?? { x: 0, y: 0 };
    const { frame } = view;
    view.children.forEach((child, index) =>
      place(child, box.getChild(index), frame.x - from.x, frame.y - from.y),
    );
  }

  /** Where exactly a word of a text stands, nobody knows here. */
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
      views.forEach((view, index) => place(view, top.getChild(index), 0, 0));
      top.freeRecursive();
    }
    const events = waiting;
    waiting = [];
    // Within the commit, lists would measure nothing.
    if (events.length > 0) setImmediate(() => events.forEach((send) => send()));
  }

  const frameOf = (view: View): Frame => {
    layOut();
    return tree.current(view).frame ?? { x: 0, y: 0, width: 0, height: 0 };
  };

  function scroll(list: View, to: Point): void {
    const view = tree.current(list);
    const { height, width } = frameOf(view);
    const frames = view.children.map(frameOf);
    const contentSize = {
      width: Math.max(0, ...frames.map((frame) => frame.width)),
      height: Math.max(0, ...frames.map((frame) => frame.height)),
    };
    const contentOffset = {
      x: Math.max(0, Math.min(to.x, contentSize.width - width)),
      y: Math.max(0, Math.min(to.y, contentSize.height - height)),
    };
    scrolled.set(view.tag, contentOffset);
    isStanding = false;
    const event = {
      contentOffset,
      contentSize,
      layoutMeasurement: { width, height },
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

  return {
    frameOf,
    layOut,
    scroll,
    hasJustScrolled: (): boolean => now() - movedAt < STOPS,
    scrolledTo: (view: View): Point => scrolled.get(view.tag) ?? { x: 0, y: 0 },
    /** Something has changed: the next question is answered anew. */
    spoil: () => void (isStanding = false),
  };
}

export type Layout = ReturnType<typeof createLayout>;
