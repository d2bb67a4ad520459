import { apiClient, type ApiRequestOptions } from '../api';

/** The free minutes for voice calls that the user got and used on one day. */
interface DailyCallMinutes {
  date: string;
  callMinutesTotal?: number;
  callMinutesUsed?: number;
}

/** What the user owns. `balance` and `timedBalance` are in Pirra, the in-app currency. */
export interface AccountBalance {
  /** The total amount that the user can spend, including `timedBalance`. */
  balance: number;
  /** The part of the balance that expires. */
  timedBalance?: number;
  timedBalanceExpireAt?: string | number;
  /** The call minutes that the user has bought. */
  callMinutesBalance?: number;
  /** The free call minutes. The newest entry is for today. */
  dailyAssets?: DailyCallMinutes[];
}

export interface AssetsDetail {
  asset: AccountBalance;
}

/** Fetches the user's balance, which is the sum of a permanent and an expiring amount. */
export async function getAssets(options?: ApiRequestOptions): Promise<AssetsDetail> {
  const path = '/v1/assets/detail';
  type Response = { asset?: Partial<AccountBalance> } | '';
  const response = await apiClient.get<Response>(path, undefined, options);
  // Treat a response without a body as a failure, not as a balance of 0.
  if (!response) throw new Error('The response with the balance is empty');
  // Unlike in `AccountBalance`, the server's `balance` does not include `timedBalance`.
  const { balance: permanentBalance = 0, ...asset } = response.asset ?? {};
  return { asset: { ...asset, balance: permanentBalance + (asset.timedBalance ?? 0) } };
}

/** Returns the remaining minutes for voice calls: the bought minutes and today's free minutes. */
export function getAvailableCallMinutes(
  asset?: Pick<AccountBalance, 'callMinutesBalance' | 'dailyAssets'> | null,
): number {
  if (!asset) return 0;
  // Do not search for today's date, because the device's clock may be wrong.
  const today = (asset.dailyAssets ?? []).reduce<DailyCallMinutes | undefined>(
    (latest, day) => (!latest || new Date(day.date) > new Date(latest.date) ? day : latest),
    undefined,
  );
  const freeMinutes = (today?.callMinutesTotal ?? 0) - (today?.callMinutesUsed ?? 0);
  return Math.max(0, asset.callMinutesBalance ?? 0) + Math.max(0, freeMinutes);
}
