import Animated, { LinearTransition, type FlatListPropsWithLayout } from 'react-native-reanimated';

interface GlidingListProps<Item> extends FlatListPropsWithLayout<Item> {
  /** A phone's text size may change it, so that it does not count there. */
  rowHeight: number;
}

/** A list whose rows glide to their new places. */
export const GlidingList = <Item,>({ rowHeight: _, ...list }: GlidingListProps<Item>) => (
  <Animated.FlatList {...list} itemLayoutAnimation={LinearTransition} />
);
