import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { GradientButton, OverlayGradient } from '@/ui/kit';
import { rgbToRgba, useTheme } from '@/ui/theme';

interface SaveBarProps {
  /**
   * Whether a required field is empty. The user can still press the button, to see which field is
   * empty.
   */
  isIncomplete: boolean;
  disabled: boolean;
  onPress: () => void;
}

const FADE_HEIGHT = 36;
const BUTTON_HEIGHT = 56;

/** Returns the height of the bar, which covers the end of the form. */
export const useSaveBarHeight = () =>
  FADE_HEIGHT + BUTTON_HEIGHT + Math.max(20, useSafeAreaInsets().bottom + 8);

/** The save button, which covers the end of the form. The form fades out behind the button. */
export const SaveBar = memo(function SaveBar({ isIncomplete, disabled, onPress }: SaveBarProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <View
      pointerEvents="box-none"
      className="absolute inset-x-0 bottom-0 px-4"
      style={{ height: useSaveBarHeight(), paddingTop: FADE_HEIGHT }}
    >
      <OverlayGradient
        colors={[rgbToRgba(colors.background, 0), rgbToRgba(colors.background, 1)]}
        locations={[0, 0.44]}
        style={StyleSheet.absoluteFill}
      />
      <GradientButton
        text={t('保存')}
        inactive={isIncomplete}
        disabled={disabled}
        onPress={onPress}
      />
    </View>
  );
});
