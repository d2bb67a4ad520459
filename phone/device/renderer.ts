import type { Layout } from './layout';
import { setImmediate } from './node';
import { getText, ORIGIN_POINT, type SimulatedView } from './SimulatedView';
import type { ViewTree } from './ViewTree';

type MeasureCallback = (...bounds: number[]) => void;

/** Handles a command for a view, such as `focus` or `scrollTo`. */
export type ViewCommandHandler = (view: SimulatedView, name: string, args: unknown[]) => void;

const removeNullProps = (props?: Record<string, unknown> | null) =>
  Object.fromEntries(Object.entries(props ?? {}).filter(([, value]) => value !== null));

/** Simulates React Native's renderer (Fabric): creates views and reports their layout. */
export function simulateRenderer(
  tree: ViewTree,
  { frameOf, invalidate }: Layout,
  command: ViewCommandHandler,
  onCommit: () => void,
) {
  const clone = (view: SimulatedView, changes: Partial<SimulatedView>): SimulatedView =>
    tree.register({ ...view, ...changes, frame: view.frame });

  const measure = {
    measure: (view: SimulatedView, callback: MeasureCallback) => {
      const { x, y, width, height } = frameOf(view);
      callback(x, y, width, height, x, y);
    },
    measureInWindow: (view: SimulatedView, callback: MeasureCallback) => {
      const { x, y, width, height } = frameOf(view);
      callback(x, y, width, height);
    },
    measureLayout: (
      view: SimulatedView,
      from: SimulatedView,
      _fail: () => void,
      callback: MeasureCallback,
    ) => {
      const { width, height } = frameOf(view);
      // Ignore scrolling and transforms, as the real `measureLayout` does.
      const [inner = ORIGIN_POINT, outer = ORIGIN_POINT] = [view, from].map(
        (one) => tree.current(one).layoutPosition,
      );
      callback(inner.x - outer.x, inner.y - outer.y, width, height);
    },
    getBoundingClientRect: (view: SimulatedView) => {
      const { x, y, width, height } = frameOf(view);
      return [x, y, width, height];
    },
    setNativeProps: (view: SimulatedView, props: object) => {
      Object.assign(tree.current(view).props, props);
      invalidate();
    },
    compareDocumentPosition: () => 0,
  };

  const manager = {
    ...measure,
    registerEventHandler: (handler: ViewTree['dispatch']) => void (tree.dispatch = handler),
    createNode: (
      tag: number,
      name: string,
      _root: number,
      props: object,
      handle: object,
    ): SimulatedView =>
      tree.register({ tag, name, props: removeNullProps(props as never), handle, children: [] }),
    cloneNode: (view: SimulatedView) => clone(view, {}),
    cloneNodeWithNewChildren: (view: SimulatedView, children: SimulatedView[] = []) =>
      clone(view, { children: [...children] }),
    cloneNodeWithNewProps: (view: SimulatedView, props: object) =>
      clone(view, { props: removeNullProps({ ...view.props, ...props }) }),
    cloneNodeWithNewChildrenAndProps: (view: SimulatedView, first: object, second?: object) =>
      clone(view, {
        props: removeNullProps({ ...view.props, ...(second ?? first) }),
        children: second ? [...(first as SimulatedView[])] : [],
      }),
    createChildSet: (): SimulatedView[] => [],
    appendChild: (parent: SimulatedView, child: SimulatedView) => {
      parent.children.push(child);
      return parent;
    },
    appendChildToSet: (set: SimulatedView[], child: SimulatedView) => void set.push(child),
    completeRoot: (root: number, set: SimulatedView[]) => {
      tree.commit(root, set);
      invalidate();
      setImmediate(onCommit);
    },
    configureNextLayoutAnimation: (_config: object, done: () => void) => done(),
    sendAccessibilityEvent: () => undefined,
    findShadowNodeByTag_DEPRECATED: (tag: number) => tree.find(tag) ?? null,
    findNodeAtPoint: () => undefined,
    setIsJSResponder: () => undefined,
    dispatchCommand: (view: SimulatedView, name: string, args: unknown[]) =>
      command(tree.current(view), name, args),
    unstable_DefaultEventPriority: 32,
    unstable_DiscreteEventPriority: 2,
    unstable_ContinuousEventPriority: 8,
    unstable_IdleEventPriority: 268435456,
    unstable_getCurrentEventPriority: () => 32,
  };

  const sizeOf = (view: SimulatedView) => [frameOf(view).width, frameOf(view).height];
  /**
   * Simulates the native functions that a ref's DOM methods call, such as `getBoundingClientRect`.
   */
  const dom = {
    ...measure,
    linkRootNode: (root: number, handle: object): SimulatedView =>
      tree.register({ tag: root, name: 'Root', props: {}, handle, children: [] }),
    getTagName: (view: SimulatedView) => `RN:${view.name}`,
    getTextContent: (view: SimulatedView) => getText(tree.current(view)),
    getOffset: (view: SimulatedView) => [null, frameOf(view).y, frameOf(view).x],
    getScrollPosition: () => [0, 0],
    getScrollSize: sizeOf,
    getInnerSize: sizeOf,
    getBorderWidth: () => [0, 0, 0, 0],
    getChildNodes: (view: SimulatedView) => tree.current(view).children.map(({ handle }) => handle),
    getParentNode: () => null,
    isConnected: () => true,
    hasPointerCapture: () => false,
    setPointerCapture: () => undefined,
    releasePointerCapture: () => undefined,
  };

  return { manager, dom };
}
