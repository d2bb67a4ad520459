import { waitWithTimeout } from '@/core/api';
import { getAvailableCallMinutes, useAssets } from '@/core/balance';
import type { CallEndResult } from '../run';

/** Returns functions that fetch how many minutes the user can still talk. They never reject. */
export function useCallMinutes() {
  const { assets, refetch } = useAssets({ disableFetch: true });

  /** Waits even for a slow server. Resolves to undefined if the request fails. */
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

  return {
    fetchMinutes,
    fetchMinutesOrUseEstimate,

    /** Resolves to undefined if the request fails and the app knows no earlier number. */
    fetchMinutesBeforeCall(): Promise<number | undefined> {
      return assets
        ? fetchMinutesOrUseEstimate(getAvailableCallMinutes(assets.asset))
        : fetchMinutes();
    },

    /** `minutesBefore` is the number of minutes that the user had at the beginning of the call. */
    async fetchMinutesAfterCall(
      ending: Promise<CallEndResult>,
      minutesBefore: number,
    ): Promise<number> {
      const { duration, whenStopped } = await ending;
      // The server subtracts the minutes of this call when it stops the session.
      if (whenStopped) await waitWithTimeout(whenStopped);
      return fetchMinutesOrUseEstimate(Math.max(0, minutesBefore - Math.ceil(duration / 60)));
    },
  };
}
