import type { Layout } from './layout';
import { containsPoint, isTextView, type Point, type SimulatedView } from './SimulatedView';
import type { ViewTree } from './ViewTree';

/**
 * Native views that support `pointerEvents` on Android. All other views receive every touch. On an
 * iPhone, all views support `pointerEvents`.
 */
const VIEWS_WITH_POINTER_EVENTS = [
  /^RCTView$/,
  /ScrollView$/,
  /^RNSVG/,
  /^RNGestureHandlerButton$/,
  /^RNCSafeAreaView$/,
  /^Keyboard(Controller|Background)View$/,
  /^KeyboardGestureArea$/,
];

/** Native views that never receive a touch themselves, but may contain views that do. */
const TOUCH_TRANSPARENT_VIEW_NAMES = ['RNSScreenStackHeaderConfig', 'RNSFullWindowOverlay'];

const CLIPPING_OVERFLOW_PATTERN = /^(hidden|scroll)$/;

/** Simulates how the system finds the view that receives a touch. */
export function simulateTouches(tree: ViewTree, layout: Layout, platform: 'android' | 'ios') {
  const getPointerEvents = ({ name, props }: SimulatedView): string => {
    if (TOUCH_TRANSPARENT_VIEW_NAMES.includes(name)) return 'box-none';
    const isKnown =
      platform === 'ios' || VIEWS_WITH_POINTER_EVENTS.some((pattern) => pattern.test(name));
    return isKnown ? (props.pointerEvents ?? 'auto') : 'auto';
  };

  function meet(views: SimulatedView[], at: Point): SimulatedView | undefined {
    for (const view of [...views].reverse()) {
      const pointerEvents = getPointerEvents(view);
      if (pointerEvents === 'none') continue;
      const inside = containsPoint(layout.frameOf(view), at);
      if (!inside && CLIPPING_OVERFLOW_PATTERN.test(view.props.overflow ?? '')) continue;
      const isSingleTarget = pointerEvents === 'box-only' || isTextView(view);
      const deeper = isSingleTarget ? undefined : meet(tree.shown(view), at);
      if (deeper) return deeper;
      if (inside && pointerEvents !== 'box-none') return view;
    }
    return undefined;
  }

  /**
   * Creates a touch on a view. The caller chooses the times of the touch events, to simulate a busy
   * phone that reports touches late.
   */
  function touch(target: SimulatedView, { x, y }: Point) {
    const touchData = { identifier: 0, target: target.tag, pageX: x, pageY: y, force: 1 };
    const sendEvent = (type: string, timestamp: number, isDown: boolean) => {
      const own = { ...touchData, locationX: 1, locationY: 1, timestamp };
      const touches = isDown ? [own] : [];
      const event = { touches, changedTouches: [own], targetTouches: [own], ...own };
      tree.sendEvent(target, type, event);
    };
    return {
      begin: (time: number) => sendEvent('topTouchStart', time, true),
      end: (time: number) => sendEvent('topTouchEnd', time, false),
    };
  }

  return { meet: (at: Point) => meet(tree.getWindows(), at), touch };
}
