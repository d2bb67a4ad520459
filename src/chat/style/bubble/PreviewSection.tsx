import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import type { BubbleThemeKey } from '@/ui/bubbles';
import type { CustomBubbleStyle } from '../../message/style/chatStyle';
import { PreviewCard } from '../page/PreviewCard';
import { SampleBubble } from './SampleBubble';

interface PreviewSectionProps {
  theme?: BubbleThemeKey;
  colors: CustomBubbleStyle;
}

/**
 * Some themes have taller bubbles than others. The minimum height keeps the content below the
 * preview in place when the theme changes.
 */
const ROW_CLASSES = 'min-h-[42px] justify-center';

export function PreviewSection({ theme, colors }: PreviewSectionProps) {
  const { t } = useTranslation();
  const sampleProps = { theme, colors };
  return (
    <PreviewCard title={t('聊天气泡预览')} styleKey={theme ?? Object.values(colors).join(' ')}>
      <View className={ROW_CLASSES}>
        <SampleBubble {...sampleProps} sender="role" text={t('这是对方发来的消息')} />
      </View>
      <View className={ROW_CLASSES}>
        <SampleBubble {...sampleProps} sender="user" text={t('我发送的消息')} />
      </View>
    </PreviewCard>
  );
}
