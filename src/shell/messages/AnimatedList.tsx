import Animated, { LinearTransition, type FlatListPropsWithLayout } from 'react-native-reanimated';

/** A list that animates rows when their order changes. */
export const AnimatedList = <Item,>(props: FlatListPropsWithLayout<Item>) => (
  <Animated.FlatList {...props} itemLayoutAnimation={LinearTransition} />
);
