import { apiClient, type ApiRequestOptions } from '../api';

/** The minutes for voice calls that the user got and used on one day. */
interface DailyCallMinutes {
  date: string;
  callMinutesTotal?: number;
  callMinutesUsed?: number;
}

/** The balance as the server returns it. Pirra is the in-app currency. */
interface ServerBalance {
  /** The amount of Pirra that does not expire. */
  balance?: number;
  /** The part of the balance that expires, in Pirra (the app's currency). */
  timedBalance?: number;
  timedBalanceExpireAt?: string | number;
  callMinutesBalance?: number;
  dailyAssets?: DailyCallMinutes[];
}

export interface AccountBalance extends ServerBalance {
  /** All Pirra that the user can spend. Already includes `timedBalance`. */
  balance?: number;
}

export interface AssetsDetail {
  asset: AccountBalance;
}

/** Fetches the user's balance, and adds up its two parts. Missing values count as 0. */
export async function getAssets(options?: ApiRequestOptions): Promise<AssetsDetail> {
  const path = '/v1/assets/detail';
  const response = await apiClient.get<{ asset?: ServerBalance } | ''>(path, undefined, options);
  // An empty response must not look like a balance of 0.
  if (!response) throw new Error('The response with the balance is empty');
  const { asset } = response;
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
