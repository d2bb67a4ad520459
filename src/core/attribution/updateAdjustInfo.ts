import { attributionClient } from '@/platform/attribution';
import { apiClient } from '../api';
import { logger } from '../diagnostics';
import { getSessionSignal, rejectIfAborted } from '../events';

/** Tells the backend where this install came from, as far as it is known. */
export async function updateAdjustInfo(): Promise<void> {
  try {
    const known = Promise.all([
      attributionClient.getIdfa(),
      attributionClient.getAdid(),
      attributionClient.getAttribution(),
    ]);
    const [idfa, adid, adjustAttribution] = await rejectIfAborted(getSessionSignal(), known);
    const info = {
      ...(idfa && { idfa }),
      ...(adid && { adid }),
      ...(adjustAttribution && { adjustAttribution }),
    };
    if (Object.keys(info).length > 0) await apiClient.patch('/v1/user/device/adjust', info);
  } catch (error) {
    logger.warning('[updateAdjustInfo] Failed to update Adjust info:', error);
  }
}
