import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { goBackOrToTabs } from '@/ui/kit';
import { BackIcon } from '@/ui/kit/glyphs/BackIcon';
import { useHeaderPosition } from '@/ui/kit/useHeaderPosition';
import { rgbToHex, useTheme } from '@/ui/theme';
import { GlassHeaderButton } from '../screen/header/GlassHeaderButton';

export const ANNOUNCEMENT_NAVBAR_HEIGHT = 56;

/**
 * A header that contains only a back button. If `overlay` is true, the header floats above the
 * content.
 */
export function AnnouncementNavbar({ overlay = false }: { overlay?: boolean }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { top } = useHeaderPosition();
  return (
    <View
      pointerEvents="box-none"
      className={cn(overlay ? 'absolute inset-x-0 top-0 z-10' : 'bg-background')}
      style={{ paddingTop: top }}
    >
      <View
        pointerEvents="box-none"
        className="flex-row items-center px-4"
        style={{ height: ANNOUNCEMENT_NAVBAR_HEIGHT }}
      >
        <GlassHeaderButton accessibilityLabel={t('返回')} onPress={goBackOrToTabs}>
          <BackIcon size={24} color={rgbToHex(colors.text)} />
        </GlassHeaderButton>
      </View>
    </View>
  );
}
