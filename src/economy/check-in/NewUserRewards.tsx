import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import { Button, ThemedActivityIndicator } from '@/ui/kit';
import { useTheme } from '@/ui/theme';
import type { WeeklyCheckInProgress } from './checkInApi';
import { CheckInCard } from './CheckInCard';
import { CheckInHeading } from './CheckInHeading';
import { showAlreadyCheckedInToast } from './checkInToasts';
import { toRewardDays, type RewardDay } from './rewardDays';

const CARD_FRAME_IMAGES = {
  light: require('../../../assets/economy/check-in/check-in-frame.png') as number,
  dark: require('../../../assets/economy/check-in/check-in-frame-dark.png') as number,
};
const heartImage = require('../../../assets/economy/check-in/heart-bg.png') as number;
const handsImage = require('../../../assets/economy/check-in/heart-hand.png') as number;
const starImage = require('../../../assets/economy/check-in/166-star.png') as number;

interface NewUserRewardsProps {
  weekly?: WeeklyCheckInProgress;
  isLoading: boolean;
  isCheckedIn: boolean;
  isCheckingIn: boolean;
  onCheckIn: () => void;
}

/**
 * Shows the check-in rewards for a new user's first days. To check in, the user presses the next
 * reward.
 */
export function NewUserRewards({
  weekly,
  isLoading,
  isCheckedIn,
  isCheckingIn,
  onCheckIn,
}: NewUserRewardsProps) {
  const { t } = useTranslation();
  const { colorScheme } = useTheme();

  function handlePress({ day, status }: RewardDay): void {
    if (status === 'completed') {
      if (day === weekly?.completedCheckins) showAlreadyCheckedInToast();
      else toast.success(i18n.t('这天已经签过啦～'), { id: 'checkin-toast' });
    } else if (status === 'next') {
      if (isCheckedIn) showAlreadyCheckedInToast();
      else onCheckIn();
    }
  }

  const getAccessibilityLabel = ({ day, points, status }: RewardDay) => {
    const reward = `${t('第 {{day}} 天', { day })}: +${points} Pirra`;
    if (status === 'completed') return `${reward}, ${t('已签到')}`;
    return status === 'next' && !isCheckedIn ? `${reward}, ${t('签到')}` : reward;
  };

  return (
    <View className="mt-2">
      <CheckInHeading />
      <View className="-mt-[18px]">
        <Image
          source={heartImage}
          accessibilityLabel=""
          style={{ position: 'absolute', left: 4, top: -35, width: 60, height: 48 }}
        />
        <View className="min-h-[104px] justify-center rounded-[26px] px-2 pb-3 pt-6">
          <View className="absolute inset-0 overflow-hidden rounded-[26px] border-[1.5px] border-white/40 dark:border-white/5">
            <Image
              source={CARD_FRAME_IMAGES[colorScheme]}
              accessibilityLabel=""
              contentFit="cover"
              style={{ width: '100%', height: '100%' }}
            />
          </View>
          <View className="flex-row justify-center gap-[3px]">
            {isLoading ? <ThemedActivityIndicator size="small" /> : null}
            {toRewardDays(weekly).map((reward) => (
              <Button
                key={reward.day}
                disabled={isCheckingIn}
                accessibilityLabel={getAccessibilityLabel(reward)}
                className="flex-1 overflow-visible"
                onPress={() => handlePress(reward)}
              >
                <CheckInCard
                  points={reward.points}
                  status={reward.status}
                  isBusy={isCheckingIn && reward.status === 'next'}
                  icon={
                    reward.isLast && (
                      <Image
                        source={starImage}
                        accessibilityLabel=""
                        style={{
                          position: 'absolute',
                          left: -17,
                          top: -27,
                          width: 36,
                          height: 44,
                          transform: [{ rotate: '-14deg' }],
                        }}
                      />
                    )
                  }
                />
              </Button>
            ))}
          </View>
        </View>
        <View pointerEvents="none" className="absolute -top-2 left-1">
          <Image source={handsImage} accessibilityLabel="" style={{ width: 64, height: 28 }} />
        </View>
      </View>
    </View>
  );
}
