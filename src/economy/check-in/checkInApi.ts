import { apiClient, type ApiRequestOptions } from '@/core/api';

export interface CheckInRecord {
  /** The reward in Pirra, the in-app currency. */
  rewardPoints?: number;
}

interface TodayCheckInStatus {
  /** Missing if the user has not checked in today. */
  checkin?: CheckInRecord;
  /**
   * Describes the rewards for this user. `activityType` is "NEW_USER" during the user's first days,
   * and has other values later.
   */
  estimate?: { activityType?: string };
}

export interface CheckinReward {
  /** The user gets this reward after this many check-ins. */
  days: number;
  basePoints: number;
  bonusPoints: number;
}

export interface WeeklyCheckInProgress {
  completedCheckins?: number;
  rewardDetails?: CheckinReward[];
}

const CHECK_IN_PATH = '/v1/campaign/checkin/';

export const doCheckin = () => apiClient.post<{ checkin?: CheckInRecord }>(CHECK_IN_PATH, {});

export const getTodayCheckin = (options?: ApiRequestOptions) =>
  apiClient.get<TodayCheckInStatus>(`${CHECK_IN_PATH}today`, undefined, options);

export const getWeeklyCheckin = () =>
  apiClient.get<WeeklyCheckInProgress>(`${CHECK_IN_PATH}weekly`);

export const getCheckinStats = () => apiClient.get(`${CHECK_IN_PATH}stats`);

export const getCheckinRecords = (params?: Record<string, string | number | undefined>) =>
  apiClient.get(`${CHECK_IN_PATH}records`, params);

export const weeklyCheckInQuery = { queryKey: ['getWeeklyCheckin'], queryFn: getWeeklyCheckin };
