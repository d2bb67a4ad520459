import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

/** An empty view as tall as the safe area at the bottom of the screen. */
export const BottomSafeAreaView = () => (
  <View style={{ paddingBottom: useSafeAreaInsets().bottom }} />
);
