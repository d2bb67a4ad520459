import { waitWithTimeout } from '@/core/api';
import { getAvailableCallMinutes, useAssets } from '@/core/balance';
import type { CallEndResult } from '../run';

/** Returns functions that fetch how many minutes the user can still talk. They never reject. */
export function useCallMinutes() {
  const { assets, refetch } = useAssets({ disableFetch: true });

  /** Resolves to undefined if the request fails. */
  async function fetchMinutes(): Promise<number | undefined> {
    const response = await refetch();
    // After a failed request, `response.data` still contains the previous balance.
    return response.isSuccess ? getAvailableCallMinutes(response.data.asset) : undefined;
  }

  /** Resolves to `estimate` if the server is slow or the request fails. */
  async function fetchMinutesOrUseEstimate(estimate: number): Promise<number> {
    const minutes = await waitWithTimeout(fetchMinutes());
    return minutes ?? estimate;
  }

  /** Resolves to undefined only if the request fails and no balance is cached. */
  async function fetchMinutesBeforeCall(): Promise<number | undefined> {
    if (!assets) return fetchMinutes();
    return fetchMinutesOrUseEstimate(getAvailableCallMinutes(assets.asset));
  }

  /** `minutesBefore` is the number of minutes that the user had at the beginning of the call. */
  async function fetchMinutesAfterCall(
    { duration, whenStopped = Promise.resolve() }: CallEndResult,
    minutesBefore: number,
  ): Promise<number> {
    const estimate = Math.max(0, minutesBefore - Math.ceil(duration / 60));
    // Wait until the server has stopped the session, because it subtracts the minutes of this call
    // only then.
    const hasStopped = await waitWithTimeout(whenStopped.then(() => true));
    return hasStopped ? fetchMinutesOrUseEstimate(estimate) : estimate;
  }

  return {
    fetchMinutes,
    fetchMinutesOrUseEstimate,
    fetchMinutesBeforeCall,
    fetchMinutesAfterCall,
  };
}
