import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Fade, GradientButton } from '@/ui/kit';
import { rgbToRgba, useTheme } from '@/ui/theme';

interface SaveBarProps {
  /** What is chosen is what the chat has already. */
  isInUse?: boolean;
  disabled?: boolean;
  /** The colour of the page. */
  ground?: 'surface' | 'background';
  onSave: () => void;
}

/** Stays at the foot of the page, and the page scrolls under it. */
export function SaveBar({ isInUse = false, disabled, ground = 'surface', onSave }: SaveBarProps) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const color = useTheme().colors[ground];
  return (
    <View
      className="px-4 pt-1"
      style={{ paddingBottom: Math.max(bottom, 26), backgroundColor: rgbToRgba(color, 1) }}
    >
      <Fade
        colors={[rgbToRgba(color, 0), rgbToRgba(color, 1)]}
        style={{ position: 'absolute', left: 0, right: 0, top: -24, height: 24 }}
      />
      <GradientButton
        text={t(isInUse ? '使用中' : '保存')}
        disabled={isInUse || disabled}
        onPress={onSave}
      />
    </View>
  );
}
