import { ScrollView, View } from 'react-native';
import type { FieldScrollProps } from './fieldScrollProps';
import { useKeyboardSpace } from './overlay/useKeyboardSpace';

/** A page with fields. Browsers bring the one in use into view by themselves. */
export const FieldScroll = ({ style, alreadyFree, ...page }: FieldScrollProps) => (
  <View className="flex-1" style={useKeyboardSpace(alreadyFree)}>
    <ScrollView keyboardShouldPersistTaps="handled" style={[{ flex: 1 }, style]} {...page} />
  </View>
);
