import { apiClient, type ApiRequestOptions } from '../api';

/** Call minutes granted and used on one day. */
interface DailyAsset {
  date: string;
  callMinutesTotal?: number;
  callMinutesUsed?: number;
}

export interface AssetRecord {
  /** What can be spent, the part that expires included. */
  balance?: number;
  /** The part that expires. */
  timedBalance?: number;
  timedBalanceExpireAt?: string | number;
  /** Call minutes that were bought. */
  callMinutesBalance?: number;
  dailyAssets?: DailyAsset[];
}

export interface AssetsDetail {
  asset: AssetRecord;
}

export async function getAssets(options?: ApiRequestOptions): Promise<AssetsDetail> {
  const path = '/v1/assets/detail';
  const { asset } = await apiClient.get<Partial<AssetsDetail>>(path, undefined, options);
  const balance = (asset?.balance ?? 0) + (asset?.timedBalance ?? 0);
  return { asset: { ...asset, balance } };
}

/** Call minutes left: those that were bought and those of the latest day. */
export function getAvailableCallMinutes(asset?: AssetRecord | null): number {
  if (!asset) return 0;
  const latest = (asset.dailyAssets ?? []).reduce<DailyAsset | undefined>(
    (newest, day) => (!newest || new Date(day.date) > new Date(newest.date) ? day : newest),
    undefined,
  );
  const leftToday = (latest?.callMinutesTotal ?? 0) - (latest?.callMinutesUsed ?? 0);
  return Math.max(0, asset.callMinutesBalance ?? 0) + Math.max(0, leftToday);
}
