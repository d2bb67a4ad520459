import { ScrollView, View } from 'react-native';
import type { FieldScrollProps } from './fieldScrollProps';
import { useKeyboardSpace } from './overlay/useKeyboardSpace';

/** A scrolling page with text fields. Browsers scroll to the focused field themselves. */
export const FieldScroll = ({ style, alreadyFree, ...page }: FieldScrollProps) => (
  <View className="flex-1" style={useKeyboardSpace(alreadyFree)}>
    <ScrollView keyboardShouldPersistTaps="handled" style={[{ flex: 1 }, style]} {...page} />
  </View>
);
