import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { GradientButton } from '@/ui/kit';

interface FootButtonProps {
  text: string;
  disabled?: boolean;
  onPress: () => void;
}

/** What a screen is for, below its scrolling content. */
export function FootButton(button: FootButtonProps) {
  const { bottom } = useSafeAreaInsets();
  return (
    <View className="px-4 pt-2" style={{ paddingBottom: Math.max(bottom, 26) }}>
      <GradientButton {...button} />
    </View>
  );
}
