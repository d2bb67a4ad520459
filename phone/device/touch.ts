import type { Layout } from './layout';
import { isInside, isText, type Point, type View } from './View';
import type { ViewTree } from './ViewTree';

/**
 * Native views that support `pointerEvents` on Android. All others receive every touch. On an
 * iPhone, all views support it.
 */
const KNOWING = [
  /^RCTView$/,
  /ScrollView$/,
  /^RNSVG/,
  /^RNGestureHandlerButton$/,
  /^RNCSafeAreaView$/,
  /^Keyboard(Controller|Background)View$/,
  /^KeyboardGestureArea$/,
];

/** Wrappers that always let touches through. */
const OPEN = ['RNSScreenStackHeaderConfig', 'RNSFullWindowOverlay'];

const CLIPS = /^(hidden|scroll)$/;

/** Finds the view that receives a touch, as the system does. */
export function createTouch(tree: ViewTree, layout: Layout, platform: 'android' | 'ios') {
  const ruleOf = ({ name, props }: View): string => {
    if (OPEN.includes(name)) return 'box-none';
    const isKnown = platform === 'ios' || KNOWING.some((pattern) => pattern.test(name));
    return isKnown ? (props.pointerEvents ?? 'auto') : 'auto';
  };

  function meet(views: View[], at: Point): View | undefined {
    for (const view of [...views].reverse()) {
      const rule = ruleOf(view);
      if (rule === 'none') continue;
      const inside = isInside(layout.frameOf(view), at);
      if (!inside && CLIPS.test(view.props.overflow ?? '')) continue;
      const isWhole = rule === 'box-only' || isText(view);
      const deeper = isWhole ? undefined : meet(tree.shown(view), at);
      if (deeper) return deeper;
      if (inside && rule !== 'box-none') return view;
    }
    return undefined;
  }

  /**
   * Creates a touch on a view. The timestamps are parameters, because a busy phone reports touches
   * late.
   */
  function touch(target: View, { x, y }: Point) {
    const place = { identifier: 0, target: target.tag, pageX: x, pageY: y, force: 1 };
    const tell = (type: string, timestamp: number, isDown: boolean) => {
      const own = { ...place, locationX: 1, locationY: 1, timestamp };
      const touches = isDown ? [own] : [];
      const event = { touches, changedTouches: [own], targetTouches: [own], ...own };
      tree.send(target, type, event);
    };
    return {
      begin: (time: number) => tell('topTouchStart', time, true),
      end: (time: number) => tell('topTouchEnd', time, false),
    };
  }

  return { meet: (at: Point) => meet(tree.windows(), at), touch };
}
