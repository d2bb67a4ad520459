import { ScrollView, View } from 'react-native';
import { useKeyboardSpace } from '@/ui/kit';
import { FORM_FRAME, type FormScrollProps } from './formScrollProps';

/** A long form. Browsers bring the field in use into view by themselves. */
export const FormScroll = ({ foot, children }: FormScrollProps) => (
  <View className="flex-1" style={useKeyboardSpace()}>
    <ScrollView
      className="flex-1"
      showsVerticalScrollIndicator={false}
      style={FORM_FRAME}
      contentContainerStyle={{ paddingBottom: foot }}
    >
      {children}
    </ScrollView>
  </View>
);
