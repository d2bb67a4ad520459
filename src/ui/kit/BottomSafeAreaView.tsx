import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

/** Keeps what stands above it clear of the bottom edge of the screen. */
export const BottomSafeAreaView = () => (
  <View style={{ paddingBottom: useSafeAreaInsets().bottom }} />
);
