import { useLayoutEffect, useRef } from 'react';
import {
  FlatList,
  View,
  type CellRendererProps,
  type FlatListProps,
  type ViewProps,
} from 'react-native';
import { likesMotion } from '@/ui/kit/page/likesMotion';

/** The browser would scroll after the row that it holds on to, wherever that one moves. */
const STAYS: object = { overflowAnchor: 'none' };

const MOTION: KeyframeAnimationOptions = { duration: 250, easing: 'ease-out' };

/** While the chats arrive, they find their first places without a show. */
const ARRIVAL_MS = 1000;

/** Starts from where the row stood, as all rows are of one height. */
function GlidingCell<Item>({ index, ...cell }: CellRendererProps<Item> & ViewProps) {
  const view = useRef<View>(null);
  const lastIndex = useRef(index);
  const arrivedAt = useRef<number>(undefined);

  useLayoutEffect(() => {
    const steps = lastIndex.current - index;
    lastIndex.current = index;
    arrivedAt.current ??= performance.now();
    const isArriving = performance.now() - arrivedAt.current < ARRIVAL_MS;
    if (steps === 0 || isArriving || !likesMotion()) return;
    const element = view.current as unknown as HTMLElement;
    const from = `translateY(${steps * element.offsetHeight}px)`;
    element.animate([{ transform: from }, { transform: 'none' }], MOTION);
  }, [index]);

  return <View ref={view} {...cell} />;
}

/**
 * A list whose rows glide to their new places. The browser moves them by itself, without the
 * animation library, which the first page does without.
 */
export const GlidingList = <Item,>(props: FlatListProps<Item>) => (
  <FlatList {...props} style={STAYS} CellRendererComponent={GlidingCell} />
);
