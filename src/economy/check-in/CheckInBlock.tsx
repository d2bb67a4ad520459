import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Button, ThemedActivityIndicator } from '@/ui/kit';
import { DailyCheckInBanner } from './DailyCheckInBanner';
import { NewUserRewards } from './NewUserRewards';
import type { useCheckIn } from './useCheckIn';

const DAILY_REWARD_PIRRA = 80;

/**
 * Shows the daily check-in: the rewards of the first days for new users, and a banner for all
 * others.
 */
export function CheckInBlock({ checkIn }: { checkIn: ReturnType<typeof useCheckIn> }) {
  const { t } = useTranslation();
  const handleCheckIn = () => void checkIn.checkIn();

  if (checkIn.status !== 'ready') {
    return (
      <View className="mt-3 h-[120px] items-center justify-center rounded-[28px] bg-surface">
        {checkIn.status === 'failed' ? (
          <Button
            text={t('重试')}
            className="min-h-11 rounded-full bg-primary/20 px-6"
            textClassName="text-[15px] leading-5 text-text"
            onPress={checkIn.retry}
          />
        ) : (
          <ThemedActivityIndicator size="small" />
        )}
      </View>
    );
  }
  return checkIn.isNewUser ? (
    <NewUserRewards
      weekly={checkIn.weekly}
      isLoading={checkIn.isWeeklyLoading}
      isCheckedIn={checkIn.isCheckedIn}
      isCheckingIn={checkIn.isCheckingIn}
      onCheckIn={handleCheckIn}
    />
  ) : (
    <DailyCheckInBanner
      checkedIn={checkIn.isCheckedIn}
      checkingIn={checkIn.isCheckingIn}
      rewardPoints={DAILY_REWARD_PIRRA}
      onCheckin={handleCheckIn}
    />
  );
}
