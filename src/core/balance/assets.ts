import { apiClient, type ApiRequestOptions } from '../api';

/** The minutes for voice calls that the user got and used on one day. */
interface DailyCallMinutes {
  date: string;
  callMinutesTotal?: number;
  callMinutesUsed?: number;
}

export interface AccountBalance {
  /** All Pirra (the in-app currency) that the user can spend, including the part that expires. */
  balance?: number;
  /** The part of the balance that expires. */
  timedBalance?: number;
  timedBalanceExpireAt?: string | number;
  callMinutesBalance?: number;
  dailyAssets?: DailyCallMinutes[];
}

export interface AssetsDetail {
  asset: AccountBalance;
}

/**
 * Fetches the user's balance. The server returns the expiring part separately, so this function
 * adds it to the total.
 */
export async function getAssets(options?: ApiRequestOptions): Promise<AssetsDetail> {
  const path = '/v1/assets/detail';
  const { asset } = await apiClient.get<Partial<AssetsDetail>>(path, undefined, options);
  const balance = (asset?.balance ?? 0) + (asset?.timedBalance ?? 0);
  return { asset: { ...asset, balance } };
}

/**
 * Returns the remaining minutes for voice calls: the purchased minutes, and the minutes that were
 * granted for the newest day in `dailyAssets`.
 */
export function getAvailableCallMinutes(asset?: AccountBalance | null): number {
  if (!asset) return 0;
  const latestDay = (asset.dailyAssets ?? []).reduce<DailyCallMinutes | undefined>(
    (latest, day) => (!latest || new Date(day.date) > new Date(latest.date) ? day : latest),
    undefined,
  );
  const grantedMinutes = (latestDay?.callMinutesTotal ?? 0) - (latestDay?.callMinutesUsed ?? 0);
  return Math.max(0, asset.callMinutesBalance ?? 0) + Math.max(0, grantedMinutes);
}
