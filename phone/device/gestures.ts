import { pause } from './node';
import type { SimulatedScreen } from './screen';
import {
  containsView,
  isWindowView,
  SCREEN_SIZE,
  type Point,
  type SimulatedView,
} from './SimulatedView';

interface GestureRecognizer {
  kind: string;
  config: { enabled?: boolean };
  /** The id of the view to which the recognizer is attached. */
  view?: number;
  /** Whether the gesture's callbacks run in Reanimated's own JavaScript runtime. */
  isWorklet?: boolean;
}

const GESTURE_STATE_BEGAN = 2;
const GESTURE_STATE_ACTIVE = 4;
const GESTURE_STATE_END = 5;
const DRAG_STEP_COUNT = 8;
/**
 * Android treats a swipe from the left or right edge as Back if it begins within this distance of
 * the edge. This is the largest distance that users can choose.
 */
const BACK_SWIPE_EDGE_WIDTH = 40;

type EmitEvent = (event: string, payload: unknown) => void;

/** Simulates the native code of `react-native-gesture-handler`. Only pan gestures are supported. */
export function simulateGestures(
  screen: SimulatedScreen,
  platform: 'android' | 'ios',
  emit: EmitEvent,
) {
  const recognizers = new Map<number, GestureRecognizer>();
  const noop = () => undefined;

  /**
   * Whether the view can receive gestures. On Android, this is only possible within the gesture
   * library's root view.
   */
  const isInRootView = (view: SimulatedView, window: SimulatedView): boolean =>
    platform === 'ios' ||
    screen.tree
      .getVisibleViews()
      .some(
        (root) =>
          root.name === 'RNGestureHandlerRootView' &&
          containsView(window, root) &&
          containsView(root, view),
      );

  const isBackGesture = ({ x }: Point, distance: Point): boolean =>
    platform === 'android' &&
    Math.abs(distance.x) > Math.abs(distance.y) &&
    (distance.x > 0 ? x : SCREEN_SIZE.width - x) < BACK_SWIPE_EDGE_WIDTH;

  /** Finds the innermost enabled gesture recognizer of this kind around the touched view. */
  function find(kind: string, target: SimulatedView) {
    const path = screen.tree.getVisibleViews().filter((view) => containsView(view, target));
    const window = path.findLast(isWindowView) ?? path[0]!;
    for (const view of path.reverse()) {
      const found = [...recognizers].find(
        ([, { view: tag, kind: own, config }]) =>
          tag === view.tag && own === kind && config.enabled !== false,
      );
      if (found)
        return isInRootView(view, window) ? { ...found[1], tag: found[0], view } : undefined;
    }
    return undefined;
  }

  /** Drags a finger. Resolves to whether a recognizer received the drag. */
  async function drag(target: SimulatedView, from: Point, distance: Point): Promise<boolean> {
    const found = find('PanGestureHandler', target);
    if (!found || isBackGesture(from, distance)) return false;
    const sendEvent = (progress: number, state: number, oldState?: number) => {
      const moved = { x: distance.x * progress, y: distance.y * progress };
      const at = { x: from.x + moved.x, y: from.y + moved.y };
      const event = {
        handlerTag: found.tag,
        state,
        ...(oldState === undefined ? {} : { oldState }),
        numberOfPointers: 1,
        pointerType: 0,
        ...at,
        absoluteX: at.x,
        absoluteY: at.y,
        translationX: moved.x,
        translationY: moved.y,
        velocityX: distance.x,
        velocityY: distance.y,
      };
      const name = `GestureHandler${oldState === undefined ? 'Event' : 'StateChange'}`;
      if (found.isWorklet) screen.tree.notifyListeners(found.view, `top${name}`, event);
      else emit(`on${name}`, event);
    };
    sendEvent(0, GESTURE_STATE_BEGAN, 0);
    sendEvent(0, GESTURE_STATE_ACTIVE, GESTURE_STATE_BEGAN);
    for (let step = 1; step <= DRAG_STEP_COUNT; step += 1) {
      await pause(16);
      sendEvent(step / DRAG_STEP_COUNT, GESTURE_STATE_ACTIVE);
    }
    sendEvent(1, GESTURE_STATE_END, GESTURE_STATE_ACTIVE);
    return true;
  }

  const module = {
    install: () => true,
    createGestureHandler: (kind: string, tag: number, config: GestureRecognizer['config']) =>
      void recognizers.set(tag, { kind, config }),
    attachGestureHandler: (tag: number, view: number, action: number) =>
      void Object.assign(recognizers.get(tag) ?? {}, { view, isWorklet: action === 1 }),
    updateGestureHandler: (tag: number, config: GestureRecognizer['config']) =>
      void Object.assign(recognizers.get(tag)?.config ?? {}, config),
    setGestureHandlerConfig: (tag: number, config: GestureRecognizer['config']) =>
      void Object.assign(recognizers.get(tag) ?? {}, { config }),
    dropGestureHandler: (tag: number) => void recognizers.delete(tag),
    configureRelations: noop,
    flushOperations: noop,
    handleSetJSResponder: noop,
    handleClearJSResponder: noop,
  };
  return { module, draw: drag };
}
