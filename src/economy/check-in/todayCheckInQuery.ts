import { queryOptions } from '@tanstack/react-query';
import { logger } from '@/core/diagnostics';
import { queryClient } from '@/core/query';
import { getTodayCheckin } from './checkInApi';

async function fetchTodayCheckIn() {
  try {
    const today = await getTodayCheckin();
    if (!today.estimate?.activityType) throw new Error('The response has no activity type');
    return today;
  } catch (error) {
    logger.error('检查签到状态失败:', error);
    throw error;
  }
}

export const todayCheckInQuery = queryOptions({
  queryKey: ['getTodayCheckin'],
  queryFn: fetchTodayCheckIn,
  retry: false,
  gcTime: 0,
});

/**
 * Marks today's check-in as done in the cache, without a request. The next fetch replaces the mark,
 * for example on the next day.
 */
export async function markTodayAsCheckedIn(): Promise<void> {
  // A response in flight would overwrite the change below, so cancel its request.
  await queryClient.cancelQueries(todayCheckInQuery);
  const markedToday = queryClient.setQueryData(
    todayCheckInQuery.queryKey,
    (today) => today && { ...today, checkin: today.checkin ?? {} },
  );
  // If nothing was cached, there was nothing to mark. Load today's check-in again, because
  // `cancelQueries` may have cancelled the first request.
  if (!markedToday) void queryClient.invalidateQueries(todayCheckInQuery);
}
