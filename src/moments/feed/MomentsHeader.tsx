import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { MomentGlyph, PlusIcon } from '@/ui/icons';
import { Button, Navbar } from '@/ui/kit';
import { formatBadgeCount } from '@/ui/kit/shared/formatBadgeCount';
import { rgbToHex, useTheme } from '@/ui/theme';
import { useMomentsNotifications } from '../notifications';

const BUTTON_CLASS = 'h-11 w-11 overflow-visible rounded-full';

function NotificationsButton() {
  const { t } = useTranslation();
  const { totalUnreadCount } = useMomentsNotifications();
  const count = formatBadgeCount(totalUnreadCount);
  const hasUnread = totalUnreadCount > 0;
  return (
    <Button
      accessibilityLabel={hasUnread ? `${t('通知')} ${count}` : t('通知')}
      className={`-mr-2.5 ${BUTTON_CLASS}`}
      onPress={() => router.push('/moments/timeline')}
    >
      <MomentGlyph name="bell" />
      {hasUnread ? (
        <View className="absolute right-0.5 top-1 h-[18px] min-w-[18px] items-center justify-center rounded-full bg-danger px-[5px]">
          <Text
            allowFontScaling={false}
            className="text-[11px] font-semibold leading-[14px] text-white"
          >
            {count}
          </Text>
        </View>
      ) : null}
    </Button>
  );
}

export function MomentsHeader() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <Navbar
      backgroundColor={rgbToHex(colors.surface)}
      // This title is only for screen readers, because the selected tab already shows the title.
      title={<View role="heading" aria-label={t('动态')} className="h-6 w-full" />}
      left={
        <Button
          accessibilityLabel={t('发布')}
          className={`-ml-2.5 ${BUTTON_CLASS}`}
          onPress={() => router.push('/moments/create')}
        >
          <PlusIcon size={16} color={rgbToHex(colors.text)} />
        </Button>
      }
      right={<NotificationsButton />}
    />
  );
}
