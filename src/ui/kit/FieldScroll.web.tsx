import { ScrollView, View, type ScrollViewProps } from 'react-native';
import { useKeyboardSpace } from './overlay/useKeyboardSpace';

/** A page with fields. Browsers bring the one in use into view by themselves. */
export const FieldScroll = ({ style, ...page }: Omit<ScrollViewProps, 'ref'>) => (
  <View className="flex-1" style={useKeyboardSpace()}>
    <ScrollView keyboardShouldPersistTaps="handled" style={[{ flex: 1 }, style]} {...page} />
  </View>
);
