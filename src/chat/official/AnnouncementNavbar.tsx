import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { goBackOrToTabs } from '@/ui/kit';
import { ChevronBack } from '@/ui/kit/glyphs/ChevronBack';
import { useHeaderPlace } from '@/ui/kit/headerPlace';
import { rgbToHex, useTheme } from '@/ui/theme';
import { GlassHeaderButton } from '../screen/header/GlassHeaderButton';

export const BAR_HEIGHT = 56;

/** A round back button, which floats over what scrolls below it, or stands above what does not. */
export function AnnouncementNavbar({ overlay = false }: { overlay?: boolean }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { top } = useHeaderPlace();
  return (
    <View
      pointerEvents="box-none"
      className={cn(overlay ? 'absolute inset-x-0 top-0 z-10' : 'bg-background')}
      style={{ paddingTop: top }}
    >
      <View
        pointerEvents="box-none"
        className="flex-row items-center px-4"
        style={{ height: BAR_HEIGHT }}
      >
        <GlassHeaderButton accessibilityLabel={t('返回')} onPress={goBackOrToTabs}>
          <ChevronBack size={24} color={rgbToHex(colors.text)} />
        </GlassHeaderButton>
      </View>
    </View>
  );
}
