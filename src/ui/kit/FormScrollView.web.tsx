import { ScrollView, View } from 'react-native';
import type { FormScrollViewProps } from './formScrollViewProps';
import { useKeyboardPadding } from './overlay/useKeyboardPadding';

/** A scrolling page with text fields. Browsers scroll to the focused field themselves. */
export const FormScrollView = ({ style, freeSpaceBelow, ...page }: FormScrollViewProps) => (
  <View className="flex-1" style={useKeyboardPadding(freeSpaceBelow)}>
    <ScrollView keyboardShouldPersistTaps="handled" style={[{ flex: 1 }, style]} {...page} />
  </View>
);
