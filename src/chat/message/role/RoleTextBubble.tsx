import { View } from 'react-native';
import { rgbToHex, useThemeContext } from '@/ui/theme';
import { BubbleFrame } from '../bubble/BubbleFrame';
import { RichText } from '../bubble/RichText';

interface RoleTextBubbleProps {
  content: string;
  error?: boolean;
}

export function RoleTextBubble({ content, error }: RoleTextBubbleProps) {
  const { colors } = useThemeContext();
  const text = <RichText content={content} textColor={rgbToHex(colors.text)} />;
  if (!error) {
    return (
      <BubbleFrame sender="role" className="shrink">
        {text}
      </BubbleFrame>
    );
  }
  return <View className="shrink rounded-2xl rounded-tl-none bg-danger px-4 py-2">{text}</View>;
}
