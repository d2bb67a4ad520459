import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Path } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';
import { getCirclePath } from '@/ui/icons/shapes';
import { Button } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';

const DOTS_PATH = [4.4, 10, 15.6].map((y) => getCirclePath(10, y, 1.7)).join('');

export const VerticalDotsIcon = () => (
  <Icon width={20} view={[20, 20]}>
    <Path d={DOTS_PATH} fill={rgbToHex(useTheme().colors.textMuted)} />
  </Icon>
);

/** A round button with three dots that opens the chat's settings. */
export function SettingsButton({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <Button accessibilityLabel={t('聊天设置')} className="h-11 w-11 rounded-full" onPress={onPress}>
      <View className="h-8 w-8 items-center justify-center rounded-full bg-surface-muted">
        <VerticalDotsIcon />
      </View>
    </Button>
  );
}
