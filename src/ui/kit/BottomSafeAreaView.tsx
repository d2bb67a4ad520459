import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

/**
 * Empty space at the end of a screen, so that the system's navigation bar does not cover the
 * content.
 */
export const BottomSafeAreaView = () => (
  <View style={{ paddingBottom: useSafeAreaInsets().bottom }} />
);
