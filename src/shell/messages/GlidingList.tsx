import Animated, { LinearTransition, type FlatListPropsWithLayout } from 'react-native-reanimated';

/** A list whose rows glide to their new places. */
export const GlidingList = <Item,>(props: FlatListPropsWithLayout<Item>) => (
  <Animated.FlatList {...props} itemLayoutAnimation={LinearTransition} />
);
