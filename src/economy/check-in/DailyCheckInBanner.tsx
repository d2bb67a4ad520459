import { Image } from 'expo-image';
import { LinearGradient } from 'expo-linear-gradient';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { cn } from '@/core/app';
import { normalizeLanguageTag } from '@/core/i18n';
import { Button, ThemedActivityIndicator, ThemedText } from '@/ui/kit';
import { useTheme } from '@/ui/theme';

const coinImage = require('../../../assets/economy/check-in/check-in-coin.png') as number;
const starImage = require('../../../assets/economy/check-in/check-star.png') as number;

const BACKGROUND_COLORS = {
  light: ['#FFEBF1', '#FFD0DF'],
  dark: ['#4A343D', '#33262B'],
} as const;

interface DailyCheckInBannerProps {
  checkedIn: boolean;
  checkingIn: boolean;
  /** The reward in Pirra, the app's currency. */
  rewardPoints: number;
  onCheckin: () => void;
}

/** The daily check-in with the same reward each day. New users see `NewUserRewards` instead. */
export function DailyCheckInBanner({
  checkedIn,
  checkingIn,
  rewardPoints,
  onCheckin,
}: DailyCheckInBannerProps) {
  const { t, i18n } = useTranslation();
  const { colorScheme } = useTheme();
  // The Indonesian text is longer. To leave space for it, make the column with the button narrower.
  const buttonColumnWidth = normalizeLanguageTag(i18n.language) === 'ind' ? 100 : 133;
  const label = t(checkedIn ? '已签到' : '签到');

  return (
    <View className="mt-3 min-h-[124px] flex-row items-center overflow-hidden rounded-[28px] pl-[22px] pr-2">
      <LinearGradient
        colors={BACKGROUND_COLORS[colorScheme]}
        start={{ x: 0, y: 0.4 }}
        end={{ x: 1, y: 0.6 }}
        style={StyleSheet.absoluteFill}
      />
      <View className="flex-1 gap-1.5 py-4">
        <Text
          role="heading"
          className="text-[24px] leading-[30px] text-text"
          style={{ fontFamily: 'Quicksand' }}
        >
          {t('每日签到！')}
        </Text>
        <View className="flex-row flex-wrap items-center gap-1">
          <ThemedText type="moment">
            {t('立即获得')}{' '}
            <Text
              className="text-[20px] text-[#FF6F9E] dark:text-[#DCA5B8]"
              style={{ fontFamily: 'Quicksand' }}
            >
              {rewardPoints}
            </Text>{' '}
            Pirra
          </ThemedText>
          <Image source={coinImage} accessibilityLabel="" style={{ width: 22, height: 22 }} />
        </View>
      </View>
      <View className="items-center self-stretch" style={{ width: buttonColumnWidth }}>
        <Image
          source={starImage}
          accessibilityLabel=""
          style={{ position: 'absolute', top: -7, width: 133, height: 120 }}
        />
        <Button
          text={checkingIn ? undefined : label}
          accessibilityLabel={label}
          disabled={checkedIn || checkingIn}
          hitSlop={4}
          className={cn(
            'touch-target absolute bottom-3.5 min-h-9 min-w-[88px] overflow-visible rounded-full px-4',
            checkedIn ? 'bg-primary/40' : 'bg-primary',
          )}
          textClassName={cn(
            'text-[15px] font-bold leading-5',
            checkedIn ? 'text-text' : 'text-white',
          )}
          onPress={onCheckin}
        >
          <ThemedActivityIndicator size="small" color="#FFFFFF" />
        </Button>
      </View>
      {checkedIn ? (
        <View pointerEvents="none" className="absolute inset-0 bg-white/45 dark:bg-black/35" />
      ) : null}
    </View>
  );
}
