import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { FittedText } from '@/ui/kit/FittedText';
import { rgbToHex, useThemeContext } from '@/ui/theme';
import { TypingDots } from './TypingDots';

interface ChatHeaderTitleProps {
  title: string;
  isTyping?: boolean;
  /** "fill": as wide as the available space. "hug": as wide as the text. */
  layout?: 'fill' | 'hug';
}

/** The chat's title, followed by pulsing dots while the role is writing. */
export function ChatHeaderTitle({
  title,
  isTyping = false,
  layout = 'fill',
}: ChatHeaderTitleProps) {
  const { t } = useTranslation();
  const { colors } = useThemeContext();
  const name = isTyping ? title.replace(/\s*(\.{3}|…)\s*$/, '') : title;
  return (
    <View
      className={cn(
        'max-w-full shrink flex-row items-center justify-center',
        layout === 'fill' && 'grow',
      )}
      aria-live="polite"
    >
      <View className="min-w-0 shrink">
        <FittedText
          role="heading"
          accessibilityLabel={isTyping ? t('{{name}}正在输入', { name }) : name}
          minimumFontScale={0.65}
          className="text-center text-[17px] font-semibold leading-[22px] text-text"
        >
          {name}
        </FittedText>
      </View>
      <TypingDots isTyping={isTyping} color={rgbToHex(colors.text)} />
    </View>
  );
}
