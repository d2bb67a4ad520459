import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { GradientButton, OverlayGradient } from '@/ui/kit';
import { rgbToRgba, useTheme } from '@/ui/theme';

interface SaveBarProps {
  /** Whether the chat already uses the selected style. */
  isSaved?: boolean;
  disabled?: boolean;
  /** The background colour of the bar. Must be the same as that of the page. */
  pageColor?: 'surface' | 'background';
  onSave: () => void;
}

/**
 * A bar with the save button. The bar stays at the bottom of the page while the content scrolls
 * behind it.
 */
export function SaveBar({
  isSaved = false,
  disabled,
  pageColor = 'surface',
  onSave,
}: SaveBarProps) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const color = useTheme().colors[pageColor];
  return (
    <View
      className="px-4 pt-1"
      style={{ paddingBottom: Math.max(bottom, 26), backgroundColor: rgbToRgba(color, 1) }}
    >
      <OverlayGradient
        colors={[rgbToRgba(color, 0), rgbToRgba(color, 1)]}
        style={{ position: 'absolute', left: 0, right: 0, top: -24, height: 24 }}
      />
      <GradientButton
        text={t(isSaved ? '使用中' : '保存')}
        disabled={isSaved || disabled}
        onPress={onSave}
      />
    </View>
  );
}
