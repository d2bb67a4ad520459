import { apiClient, type ApiRequestOptions } from '@/core/api';

export interface CheckinRecord {
  /** Pirra that it has paid. */
  rewardPoints?: number;
}

interface TodayCheckin {
  /** Present once today's check-in is done. */
  checkin?: CheckinRecord;
  /** "NEW_USER" for the first days; everything else is the daily one. */
  estimate?: { activityType?: string };
}

export interface CheckinReward {
  /** The day's number, from 1. */
  days: number;
  basePoints: number;
  bonusPoints: number;
}

export interface WeeklyCheckin {
  completedCheckins?: number;
  rewardDetails?: CheckinReward[];
}

const PATH = '/v1/campaign/checkin/';

export const doCheckin = () => apiClient.post<{ checkin: CheckinRecord }>(PATH, {});

export const getTodayCheckin = (options?: ApiRequestOptions) =>
  apiClient.get<TodayCheckin>(`${PATH}today`, undefined, options);

export const getWeeklyCheckin = () => apiClient.get<WeeklyCheckin>(`${PATH}weekly`);

export const getCheckinStats = () => apiClient.get(`${PATH}stats`);

export const getCheckinRecords = (params?: Record<string, string | number | undefined>) =>
  apiClient.get(`${PATH}records`, params);

export const weeklyCheckinQuery = { queryKey: ['getWeeklyCheckin'], queryFn: getWeeklyCheckin };
