import { isDialog, isWindow, readAll, type View } from './View';

type Dispatch = (handle: object, type: string, event: object) => void;
type Listener = (view: View, type: string, event: object) => void;

/** All views that React has drawn. React may still hold earlier copies of them. */
export class ViewTree {
  readonly roots = new Map<number, View[]>();
  /** Hears of everything that happens to a view, beside React. */
  readonly listeners = new Set<Listener>();
  /** Which dialogs the system shows. */
  isOpen: (dialog: View) => boolean = ({ props }) => props.visible !== false;
  dispatch: Dispatch = () => undefined;

  private readonly byTag = new Map<number, View>();
  private readonly animated = new Map<number, Record<string, unknown>>();

  know(view: View): View {
    this.byTag.set(view.tag, view);
    // The animations hand views on from thread to thread, and never look into them.
    return Object.assign(view, { REANIMATED_MAGIC_KEY: true });
  }

  current(view: View): View {
    return this.byTag.get(view.tag) ?? view;
  }

  find(tag: number): View | undefined {
    return this.byTag.get(tag);
  }

  commit(root: number, views: View[]): void {
    this.roots.set(root, views);
    const remember = (view: View) => {
      this.know(view);
      Object.assign(view.props, this.animated.get(view.tag));
      view.children.forEach(remember);
    };
    views.forEach(remember);
  }

  /** What an animation does to a view stays, whatever React draws later. */
  animate(tag: number, props: Record<string, unknown>): void {
    this.animated.set(tag, { ...this.animated.get(tag), ...props });
    Object.assign(this.byTag.get(tag)?.props ?? {}, props);
  }

  send(view: View, type: string, event: object = {}): void {
    const told = { target: view.tag, ...event };
    this.dispatch(view.handle, type, told);
    this.tell(view, type, told);
  }

  /** What React itself does not know of, such as gestures. */
  tell(view: View, type: string, event: object): void {
    this.listeners.forEach((listen) => listen(view, type, event));
  }

  /** What the system shows of a view, from below: a stack shows its top screen, tabs the chosen one. */
  shown(view: View): View[] {
    const there = view.children.filter(
      (child) =>
        child.props.display !== 'none' && child.props.activityState !== 0 && !isWindow(child),
    );
    if (view.name !== 'RNSScreenStack') {
      return there.sort((one, other) => (one.props.zIndex ?? 0) - (other.props.zIndex ?? 0));
    }
    const isSeeThrough = ({ props }: View) => /transparent/i.test(props.stackPresentation ?? '');
    const solid = there.map((screen) => !isSeeThrough(screen)).lastIndexOf(true);
    return there.slice(Math.max(0, solid));
  }

  /** The app's own window, and above it those that it opened. */
  windows(): View[] {
    const found: View[] = [];
    const walk = (view: View) => {
      const opened = view.children.filter(
        (child) => isWindow(child) && (!isDialog(child) || this.isOpen(child)),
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

  /** All views that a user can reach. */
  views(): View[] {
    const below = (view: View): View[] => [view, ...this.shown(view).flatMap(below)];
    return this.windows().flatMap(below);
  }

  /** Every view, on each screen and in each dialog, also where the user is not. */
  everything(): View[] {
    const below = (view: View): View[] => [view, ...view.children.flatMap(below)];
    return [...this.roots.values()].flat().flatMap(below);
  }

  read(): string {
    return this.windows()
      .map((window) => this.readShown(window))
      .filter(Boolean)
      .join(' || ');
  }

  private readShown(view: View): string {
    if (view.name === 'RCTText') return readAll(view);
    return this.shown(view)
      .map((child) => this.readShown(child))
      .filter(Boolean)
      .join(' | ');
  }
}
