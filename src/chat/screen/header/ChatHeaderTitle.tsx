import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { rgbToHex, useThemeContext } from '@/ui/theme';
import { TypingDots } from './TypingDots';

interface ChatHeaderTitleProps {
  title: string;
  isTyping?: boolean;
}

/** The chat's title, followed by beating dots while the role writes. */
export function ChatHeaderTitle({ title, isTyping = false }: ChatHeaderTitleProps) {
  const { t } = useTranslation();
  const { colors } = useThemeContext();
  const name = isTyping ? title.replace(/(\.{3}|…)\s*$/, '') : title;
  return (
    <View className="max-w-full shrink flex-row items-center" aria-live="polite">
      <Text
        role="heading"
        accessibilityLabel={isTyping ? t('{{name}}正在输入', { name }) : name}
        numberOfLines={1}
        adjustsFontSizeToFit
        minimumFontScale={0.65}
        className="shrink text-center text-[17px] font-semibold leading-[22px] text-text"
      >
        {name}
      </Text>
      <TypingDots isTyping={isTyping} color={rgbToHex(colors.text)} />
    </View>
  );
}
