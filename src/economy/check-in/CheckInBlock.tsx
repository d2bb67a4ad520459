import { View } from 'react-native';
import { ThemedActivityIndicator } from '@/ui/kit';
import { DailyCheckInBanner } from './DailyCheckInBanner';
import { NewUserTrack } from './NewUserTrack';
import { useCheckIn } from './useCheckIn';

const DAILY_POINTS = 80;

/** Some Pirra for everybody who comes by, once a day. */
export function CheckInBlock() {
  const { isKnown, isNewUser, isCheckedIn, isCheckingIn, weekly, isWeeklyLoading, checkIn } =
    useCheckIn();

  if (!isKnown) {
    return (
      <View className="mt-3 h-[120px] items-center justify-center rounded-[28px] bg-surface">
        <ThemedActivityIndicator size="small" />
      </View>
    );
  }
  return isNewUser ? (
    <NewUserTrack
      weekly={weekly}
      isLoading={isWeeklyLoading}
      isCheckedIn={isCheckedIn}
      isCheckingIn={isCheckingIn}
      onCheckIn={() => void checkIn()}
    />
  ) : (
    <DailyCheckInBanner
      checkedIn={isCheckedIn}
      checkingIn={isCheckingIn}
      rewardPoints={DAILY_POINTS}
      onCheckin={() => void checkIn()}
    />
  );
}
