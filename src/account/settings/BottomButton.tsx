import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { GradientButton } from '@/ui/kit';

interface BottomButtonProps {
  text: string;
  disabled?: boolean;
  onPress: () => void;
}

/** The main button of a screen, below the scrolling content. */
export function BottomButton(button: BottomButtonProps) {
  const { bottom } = useSafeAreaInsets();
  return (
    <View className="px-4 pt-2" style={{ paddingBottom: Math.max(bottom, 26) }}>
      <GradientButton {...button} />
    </View>
  );
}
