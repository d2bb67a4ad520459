import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ResetSvg } from '@/ui/icons';
import { Button, ListPlaceholder, ThemedText, type ListPlaceholderProps } from '@/ui/kit';
import type { CustomBubbleStyle } from '../../message/style/chatStyle';
import { StyleList } from '../page/StyleList';
import { ColorSettingCard } from './ColorSettingCard';
import type { BubbleColorField } from './customColors';

interface CustomTabProps {
  preview: ReactNode;
  /** The loading or error state. Undefined after the saved colours have loaded. */
  placeholder?: ListPlaceholderProps;
  colors: Required<CustomBubbleStyle>;
  onPressColor: (field: BubbleColorField) => void;
  onReset: () => void;
}

function ResetButton({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <Button
      accessibilityLabel={t('重置')}
      className="min-h-11 gap-1.5 pl-4"
      slot={<ResetSvg size={14} />}
      onPress={onPress}
    >
      <ThemedText type="md" className="text-text/70">
        {t('重置')}
      </ThemedText>
    </Button>
  );
}

export function CustomTab({ preview, placeholder, colors, onPressColor, onReset }: CustomTabProps) {
  const { t } = useTranslation();
  if (placeholder) return <ListPlaceholder {...placeholder} />;
  return (
    <StyleList preview={preview} title={t('颜色设置')} action={<ResetButton onPress={onReset} />}>
      <ColorSettingCard
        title={t('我的气泡')}
        fields={['selfBackgroundColor', 'selfBorderColor', 'selfTextColor']}
        colors={colors}
        onPress={onPressColor}
      />
      <ColorSettingCard
        title={t('对方气泡')}
        fields={['otherBackgroundColor', 'otherBorderColor', 'otherTextColor']}
        colors={colors}
        onPress={onPressColor}
      />
    </StyleList>
  );
}
