import { adAttributionClient } from '@/platform/attribution';
import { apiClient } from '../api';
import { logger } from '../diagnostics';
import { getSessionSignal, rejectIfAborted } from '../events';

/**
 * Sends data from the Adjust service to the backend: this installation's advertising ids, and the
 * advertisement that led to the installation.
 */
export async function updateAdjustInfo(): Promise<void> {
  try {
    const request = Promise.all([
      adAttributionClient.getIdfa(),
      adAttributionClient.getAdid(),
      adAttributionClient.getAttribution(),
    ]);
    const [idfa, adid, adjustAttribution] = await rejectIfAborted(getSessionSignal(), request);
    if (!idfa && !adid && !adjustAttribution) return;
    // Leave out empty values: undefined fields are not sent.
    await apiClient.patch('/v1/user/device/adjust', {
      idfa: idfa || undefined,
      adid: adid || undefined,
      adjustAttribution: adjustAttribution || undefined,
    });
  } catch (error) {
    logger.warning('[updateAdjustInfo] Failed to update Adjust info:', error);
  }
}
