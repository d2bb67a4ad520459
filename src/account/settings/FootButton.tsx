import { View } from 'react-native';
import { BottomSafeAreaView, Button } from '@/ui/kit';

interface FootButtonProps {
  text: string;
  disabled?: boolean;
  onPress: () => void;
}

/** What a screen is for, below its scrolling content. */
export const FootButton = (button: FootButtonProps) => (
  <View className="px-6 pb-4 pt-2">
    <Button variant="confirm" {...button} />
    <BottomSafeAreaView />
  </View>
);
