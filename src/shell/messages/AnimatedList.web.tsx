import { useLayoutEffect, useRef } from 'react';
import {
  FlatList,
  View,
  type CellRendererProps,
  type FlatListProps,
  type ViewProps,
} from 'react-native';
import { isMotionAllowed } from '@/ui/kit/page/isMotionAllowed';

/**
 * Disables scroll anchoring. Otherwise, the browser would scroll whenever a row moves to another
 * position.
 */
const NO_SCROLL_ANCHORING: object = { overflowAnchor: 'none' };

const ROW_ANIMATION: KeyframeAnimationOptions = { duration: 250, easing: 'ease-out' };

/**
 * The minimum time between the mount of a row and its first animation. Before that, the row jumps
 * to new positions, because the order of the chats changes too often while they are loading.
 */
const ANIMATION_START_DELAY_MS = 1000;

/**
 * Animates a row from its previous position to its new one. Assumes that all rows have the same
 * height.
 */
function AnimatedCell<Item>({ index, ...cell }: CellRendererProps<Item> & ViewProps) {
  const view = useRef<View>(null);
  const lastIndex = useRef(index);
  const mountedAt = useRef<number>(undefined);

  useLayoutEffect(() => {
    const movedRows = lastIndex.current - index;
    lastIndex.current = index;
    mountedAt.current ??= performance.now();
    const isNewRow = performance.now() - mountedAt.current < ANIMATION_START_DELAY_MS;
    if (movedRows === 0 || isNewRow || !isMotionAllowed()) return;
    // In browsers, the ref of a view is its DOM element, so this cast is safe.
    const element = view.current as unknown as HTMLElement;
    const from = `translateY(${movedRows * element.offsetHeight}px)`;
    element.animate([{ transform: from }, { transform: 'none' }], ROW_ANIMATION);
  }, [index]);

  return <View ref={view} {...cell} />;
}

/**
 * A list that animates rows when their order changes. Uses the browser's own animations, because
 * the animation library would make the first load larger.
 */
export const AnimatedList = <Item,>(props: Omit<FlatListProps<Item>, 'style'>) => (
  <FlatList {...props} style={NO_SCROLL_ANCHORING} CellRendererComponent={AnimatedCell} />
);
