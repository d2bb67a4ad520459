import { getAvailableCallMinutes, type AssetRecord } from '@/core/balance';

/** What a day brings in call minutes: what would be left of the latest one, had nobody called. */
export const getFreeMinutes = ({ dailyAssets = [] }: AssetRecord): number =>
  getAvailableCallMinutes({
    dailyAssets: dailyAssets.map((day) => ({ ...day, callMinutesUsed: 0 })),
  });
