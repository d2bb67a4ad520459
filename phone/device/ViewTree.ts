import { isModalView, isWindowView, joinTextsInView, type SimulatedView } from './SimulatedView';

type DispatchEvent = (handle: object, type: string, event: object) => void;
type ViewEventListener = (view: SimulatedView, type: string, event: object) => void;

/**
 * All native views that React has rendered. An update replaces the object of a view, so call
 * `current` to get the newest one.
 */
export class ViewTree {
  readonly roots = new Map<number, SimulatedView[]>();
  /** Functions that receive each event of a view, in addition to React's own handlers. */
  readonly listeners = new Set<ViewEventListener>();
  /**
   * Whether a modal is on the screen. This simple version only checks the `visible` prop.
   * `simulateScreen` replaces it with a version that also simulates how modals open and close.
   */
  isModalOpen: (dialog: SimulatedView) => boolean = ({ props }) => props.visible !== false;
  dispatch: DispatchEvent = () => undefined;

  private readonly viewsByTag = new Map<number, SimulatedView>();
  private readonly animatedProps = new Map<number, Record<string, unknown>>();

  register(view: SimulatedView): SimulatedView {
    this.viewsByTag.set(view.tag, view);
    // Because of this key, the animation library (Reanimated) uses the view itself instead of a
    // copy.
    return Object.assign(view, { REANIMATED_MAGIC_KEY: true });
  }

  current(view: SimulatedView): SimulatedView {
    return this.viewsByTag.get(view.tag) ?? view;
  }

  find(tag: number): SimulatedView | undefined {
    return this.viewsByTag.get(tag);
  }

  commit(root: number, views: SimulatedView[]): void {
    this.roots.set(root, views);
    const registerAll = (view: SimulatedView) => {
      this.register(view);
      Object.assign(view.props, this.animatedProps.get(view.tag));
      view.children.forEach(registerAll);
    };
    views.forEach(registerAll);
  }

  /**
   * Sets props directly on a view, as native animations do. React does not reset these props when
   * it renders the view again.
   */
  animate(tag: number, props: Record<string, unknown>): void {
    this.animatedProps.set(tag, { ...this.animatedProps.get(tag), ...props });
    Object.assign(this.viewsByTag.get(tag)?.props ?? {}, props);
  }

  sendEvent(view: SimulatedView, type: string, event: object = {}): void {
    const eventWithTarget = { target: view.tag, ...event };
    this.dispatch(view.handle, type, eventWithTarget);
    this.notifyListeners(view, type, eventWithTarget);
  }

  /**
   * Sends an event only to `listeners`, not to React. Needed for events that React does not handle,
   * such as gestures.
   */
  notifyListeners(view: SimulatedView, type: string, event: object): void {
    this.listeners.forEach((listen) => listen(view, type, event));
  }

  /**
   * Returns the visible children of a view, in drawing order. In a navigation stack, only the
   * topmost opaque screen and the transparent screens above it are visible.
   */
  shown(view: SimulatedView): SimulatedView[] {
    const visible = view.children.filter(
      (child) =>
        child.props.display !== 'none' && child.props.activityState !== 0 && !isWindowView(child),
    );
    if (view.name !== 'RNSScreenStack') {
      return visible.sort((one, other) => (one.props.zIndex ?? 0) - (other.props.zIndex ?? 0));
    }
    const isTransparent = ({ props }: SimulatedView) =>
      /transparent/i.test(props.stackPresentation ?? '');
    const lastOpaque = visible.map((screen) => !isTransparent(screen)).lastIndexOf(true);
    return visible.slice(Math.max(0, lastOpaque));
  }

  /** Returns the app's root views and all open modals, in drawing order. */
  getWindows(): SimulatedView[] {
    const found: SimulatedView[] = [];
    const walk = (view: SimulatedView) => {
      const opened = view.children.filter(
        (child) => isWindowView(child) && (!isModalView(child) || this.isModalOpen(child)),
      );
      found.push(...opened);
      [...this.shown(view), ...opened].forEach(walk);
    };
    for (const root of [...this.roots.values()].flat()) {
      found.push(root);
      walk(root);
    }
    return found;
  }

  getVisibleViews(): SimulatedView[] {
    const withDescendants = (view: SimulatedView): SimulatedView[] => [
      view,
      ...this.shown(view).flatMap(withDescendants),
    ];
    return this.getWindows().flatMap(withDescendants);
  }

  /** Returns every view, including those on covered screens and in closed modals. */
  getAllViews(): SimulatedView[] {
    const withDescendants = (view: SimulatedView): SimulatedView[] => [
      view,
      ...view.children.flatMap(withDescendants),
    ];
    return [...this.roots.values()].flat().flatMap(withDescendants);
  }

  readScreen(): string {
    return this.getWindows()
      .map((window) => this.readVisible(window))
      .filter(Boolean)
      .join(' || ');
  }

  private readVisible(view: SimulatedView): string {
    if (view.name === 'RCTText') return joinTextsInView(view);
    return this.shown(view)
      .map((child) => this.readVisible(child))
      .filter(Boolean)
      .join(' | ');
  }
}
