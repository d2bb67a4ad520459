import { WINDOWS, type Node as Box, type Yoga } from './yoga';
import type { Any } from './Any';

/*
 * The phone's views: React draws into them as into native ones, and a finger is a touch event. The
 * places of the views are worked out by the same layout engine as on a phone; only the width of
 * letters is an estimate.
 */

export interface View {
  tag: number;
  name: string;
  props: Record<string, Any>;
  /** React's own record of the view, to which events go. */
  handle: object;
  children: View[];
  frame?: Frame;
}

export interface Frame {
  x: number;
  y: number;
  width: number;
  height: number;
}

type Dispatch = (handle: object, type: string, event: object) => void;

export const SIZE = { width: 390, height: 844 };
/** Without bars, pictures lie exactly on those of a browser. */
const hasBars = !process.env.FLAT;
export const INSETS = { top: hasBars ? 47 : 0, right: 0, bottom: hasBars ? 34 : 0, left: 0 };

const soon = setImmediate;

const LETTER = 0.55;
const isWide = /[\u1100-\u115f\u2e80-\u9fff\uac00-\ud7a3\uf900-\ufaff\uff00-\uff60]/g;

export function textOf(view: View): string {
  if (view.name === 'RCTRawText') return String(view.props.text ?? '');
  return view.children.map(textOf).join('');
}

const fontSizeOf = (view: View): number =>
  view.props.fontSize ?? view.children.map(fontSizeOf).find(Boolean) ?? 14;

type Measure = (view: View, most: number) => { width: number; height: number };

const guessText: Measure = (view, most) => {
  const size = fontSizeOf(view);
  const line = view.props.lineHeight ?? size * 1.2;
  const widths = textOf(view)
    .split('\n')
    .map((part) => (part.length * LETTER + (part.match(isWide)?.length ?? 0) * 0.45) * size);
  const lines = widths.reduce((sum, width) => sum + Math.max(1, Math.ceil(width / most)), 0);
  const shown = Math.min(lines, view.props.numberOfLines || lines);
  return { width: Math.min(most, Math.max(...widths)), height: shown * line };
};

const TEXTS = ['RCTText', 'RCTSelectableText'];
const INPUTS = ['RCTSinglelineTextInputView', 'RCTMultilineTextInputView', 'AndroidTextInput'];

export function createScreen(yoga: Yoga, measureText: Measure = guessText) {
  const scrolled = new Map<number, { x: number; y: number }>();
  const animated = new Map<number, Record<string, unknown>>();
  const roots = new Map<number, View[]>();
  const byTag = new Map<number, View>();
  let dispatch: Dispatch = () => undefined;
  let isLaidOut = false;

  const withoutNull = (props?: Record<string, unknown> | null) =>
    Object.fromEntries(Object.entries(props ?? {}).filter(([, value]) => value !== null));
  const known = (view: View): View => {
    byTag.set(view.tag, view);
    return view;
  };
  const clone = (view: View, changes: Partial<View>): View => {
    const next = { ...view, ...changes };
    delete next.frame;
    next.frame = view.frame;
    return known(next);
  };

  /** The view as it stands now: React may still hold an earlier copy. */
  const current = (view: View): View => byTag.get(view.tag) ?? view;

  function layOut(): void {
    if (isLaidOut) return;
    isLaidOut = true;
    for (const views of roots.values()) {
      const made: [View, Box][] = [];
      const top = yoga.box({ width: SIZE.width, height: SIZE.height });
      views.forEach((view, index) => top.insertChild(build(view, made), index));
      top.calculateLayout(SIZE.width, SIZE.height);
      const place = (view: View, box: Box, left: number, above: number) => {
        const { left: x, top: y, width, height } = box.getComputedLayout();
        const before = view.frame;
        if (WINDOWS.includes(view.name)) [left, above] = [-x, -y];
        view.frame = { x: left + x, y: above + y, width, height };
        if (view.props.onLayout && !sameFrame(before, view.frame)) {
          const layout = { x, y, width, height };
          waiting.push(() => dispatch(view.handle, 'topLayout', { layout, target: view.tag }));
        }
        if (WINDOWS.includes(view.name) && view.props.visible === false) {
          waiting.push(() => dispatch(view.handle, 'topDismiss', {}));
        }
        if (!before && view.name === 'ViewManagerAdapter_ExpoImage') {
          const source = {
            url: '',
            width: 100,
            height: 100,
            mediaType: 'image/png',
            isAnimated: false,
          };
          waiting.push(() => dispatch(view.handle, 'topLoad', { cacheType: 'none', source }));
          waiting.push(() => dispatch(view.handle, 'topDisplay', {}));
        }
        if (!before && view.name === 'RNCSafeAreaProvider') {
          const metrics = { insets: INSETS, frame: { x: 0, y: 0, ...SIZE } };
          waiting.push(() => dispatch(view.handle, 'topInsetsChange', metrics));
        }
        if (TEXTS.includes(view.name)) return;
        const from = scrolled.get(view.tag) ?? view.props.contentOffset ?? { x: 0, y: 0 };
        view.children.forEach((child, index) =>
          place(child, box.getChild(index), left + x - from.x, above + y - from.y),
        );
      };
      views.forEach((view, index) => place(view, top.getChild(index), 0, 0));
      top.freeRecursive();
    }
    const events = waiting;
    waiting = [];
    if (events.length > 0) soon(() => events.forEach((send) => send()));
  }
  let waiting: (() => void)[] = [];

  function build(view: View, made: [View, Box][]): Box {
    const box = yoga.box(view.props, view.name);
    made.push([view, box]);
    if (TEXTS.includes(view.name)) {
      box.setMeasureFunc((width, mode) => measureText(view, mode === 0 ? Infinity : width));
    } else if (INPUTS.includes(view.name)) {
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
      view.children.forEach((child, index) => box.insertChild(build(child, made), index));
    }
    return box;
  }

  const frameOf = (view: View): Frame => {
    layOut();
    return current(view).frame ?? { x: 0, y: 0, width: 0, height: 0 };
  };

  const manager = {
    registerEventHandler: (handler: Dispatch) => void (dispatch = handler),
    createNode: (tag: number, name: string, _root: number, props: object, handle: object): View =>
      known({ tag, name, props: withoutNull(props as never), handle, children: [] }),
    cloneNode: (view: View) => clone(view, {}),
    cloneNodeWithNewChildren: (view: View, children: View[] = []) =>
      clone(view, { children: [...children] }),
    cloneNodeWithNewProps: (view: View, props: object) =>
      clone(view, { props: withoutNull({ ...view.props, ...props }) }),
    cloneNodeWithNewChildrenAndProps: (view: View, first: object, second?: object) =>
      clone(view, {
        props: withoutNull({ ...view.props, ...(second ?? first) }),
        children: second ? [...(first as View[])] : [],
      }),
    createChildSet: (): View[] => [],
    appendChild: (parent: View, child: View) => {
      parent.children.push(child);
      return parent;
    },
    appendChildToSet: (set: View[], child: View) => void set.push(child),
    completeRoot: (root: number, set: View[]) => {
      roots.set(root, set);
      isLaidOut = false;
      const remember = (view: View) => {
        known(view);
        Object.assign(view.props, animated.get(view.tag));
        view.children.forEach(remember);
      };
      set.forEach(remember);
      soon(layOut);
    },
    measure: (view: View, answer: (...place: number[]) => void) => {
      const { x, y, width, height } = frameOf(view);
      answer(x, y, width, height, x, y);
    },
    measureInWindow: (view: View, answer: (...place: number[]) => void) => {
      const { x, y, width, height } = frameOf(view);
      answer(x, y, width, height);
    },
    measureLayout: (
      view: View,
      from: View,
      _fail: () => void,
      answer: (...place: number[]) => void,
    ) => {
      const [inner, outer] = [frameOf(view), frameOf(from)];
      answer(inner.x - outer.x, inner.y - outer.y, inner.width, inner.height);
    },
    getBoundingClientRect: (view: View) => {
      const { x, y, width, height } = frameOf(view);
      return [x, y, width, height];
    },
    configureNextLayoutAnimation: (_config: object, done: () => void) => done(),
    sendAccessibilityEvent: () => undefined,
    findShadowNodeByTag_DEPRECATED: (tag: number) => byTag.get(tag) ?? null,
    findNodeAtPoint: () => undefined,
    setNativeProps: (view: View, props: object) => void Object.assign(current(view).props, props),
    setIsJSResponder: () => undefined,
    dispatchCommand: (view: View, name: string, args: unknown[]) => {
      if (name === 'focus') focus(current(view));
      if (name === 'blur') blur(current(view));
      if (name === 'scrollTo') scroll(view, { x: Number(args[0]), y: Number(args[1]) });
      if (name === 'scrollToEnd') scroll(view, { x: 0, y: Infinity });
      if (name === 'setTextAndSelection' && args[1] !== null) current(view).props.text = args[1];
    },
    compareDocumentPosition: () => 0,
    unstable_DefaultEventPriority: 32,
    unstable_DiscreteEventPriority: 2,
    unstable_ContinuousEventPriority: 8,
    unstable_IdleEventPriority: 268435456,
    unstable_getCurrentEventPriority: () => 32,
  };

  /** What references to views ask. */
  const dom = {
    linkRootNode: (root: number, handle: object): View =>
      known({ tag: root, name: 'Root', props: {}, handle, children: [] }),
    getBoundingClientRect: manager.getBoundingClientRect,
    getTagName: (view: View) => `RN:${view.name}`,
    getTextContent: (view: View) => textOf(current(view)),
    getOffset: (view: View) => [null, frameOf(view).y, frameOf(view).x],
    getScrollPosition: () => [0, 0],
    getScrollSize: (view: View) => [frameOf(view).width, frameOf(view).height],
    getInnerSize: (view: View) => [frameOf(view).width, frameOf(view).height],
    getBorderWidth: () => [0, 0, 0, 0],
    getChildNodes: (view: View) => current(view).children.map(({ handle }) => handle),
    getParentNode: () => null,
    isConnected: () => true,
    compareDocumentPosition: () => 0,
    measure: manager.measure,
    measureInWindow: manager.measureInWindow,
    measureLayout: manager.measureLayout,
    setNativeProps: manager.setNativeProps,
    hasPointerCapture: () => false,
    setPointerCapture: () => undefined,
    releasePointerCapture: () => undefined,
  };

  const focus = (view: View) => dispatch(view.handle, 'topFocus', { target: view.tag });
  const blur = (view: View) => dispatch(view.handle, 'topBlur', { target: view.tag });

  function scroll(list: View, to: { x: number; y: number }): void {
    const view = current(list);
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
    isLaidOut = false;
    const event = {
      contentOffset,
      contentSize,
      layoutMeasurement: { width, height },
      contentInset: { top: 0, left: 0, bottom: 0, right: 0 },
      zoomScale: 1,
      target: view.tag,
    };
    soon(() => {
      dispatch(view.handle, 'topScroll', event);
      dispatch(view.handle, 'topMomentumScrollEnd', event);
    });
  }

  /** What an animation does to a view stays, whatever React draws later. */
  function animate(tag: number, props: Record<string, unknown>): void {
    animated.set(tag, { ...animated.get(tag), ...props });
    Object.assign(byTag.get(tag)?.props ?? {}, props);
    isLaidOut = false;
  }

  /** What the system shows of a view, from below: a stack shows its top screen, tabs the chosen one. */
  function shown(view: View): View[] {
    const there = view.children.filter(
      ({ name, props }) =>
        props.display !== 'none' && props.activityState !== 0 && !WINDOWS.includes(name),
    );
    if (view.name !== 'RNSScreenStack') {
      return there.sort((one, other) => (one.props.zIndex ?? 0) - (other.props.zIndex ?? 0));
    }
    const isSeeThrough = ({ props }: View) => /transparent/i.test(props.stackPresentation ?? '');
    const solid = there.map((screen) => !isSeeThrough(screen)).lastIndexOf(true);
    return there.slice(Math.max(0, solid));
  }

  /** The app's own window, and above it those that it opened. */
  function windows(): View[] {
    const found: View[] = [];
    const walk = (view: View) => {
      const opened = view.children.filter(
        ({ name, props }) => WINDOWS.includes(name) && props.visible !== false,
      );
      found.push(...opened);
      [...shown(view), ...opened].forEach(walk);
    };
    for (const root of [...roots.values()].flat()) {
      found.push(root);
      walk(root);
    }
    return found;
  }

  /** All views that a user can reach. */
  function views(): View[] {
    const below = (view: View): View[] => [view, ...shown(view).flatMap(below)];
    return windows().flatMap(below);
  }

  return {
    manager,
    dom,
    views,
    windows,
    shown,
    frameOf,
    layOut,
    scroll,
    animate,
    send: (view: View, type: string, event: object = {}) =>
      dispatch(view.handle, type, { target: view.tag, ...event }),
  };
}

const sameFrame = (one: Frame | undefined, other: Frame): boolean =>
  !!one &&
  one.x === other.x &&
  one.y === other.y &&
  one.width === other.width &&
  one.height === other.height;
