import { NIL_BUNDLE_ID, type AppUpdater } from '@/platform/updates';
import { sensorTrack } from '../analytics';
import { STORAGE_KEYS, SyncStorage } from '../state';

/**
 * The storage key for the id of the last downloaded bundle. The id is stored until the app has run
 * that bundle once.
 */
const PENDING_BUNDLE_KEY = STORAGE_KEYS.HOT_UPDATE_PENDING_BUNDLE_ID;

/**
 * Returns the id of the bundle that runs after an update. If the update has no id, this is the
 * bundle that was installed with the app.
 */
export const getJsBundleIdAfterUpdate = (updateId: string, client: AppUpdater): string =>
  updateId && updateId !== NIL_BUNDLE_ID ? updateId : client.getBuiltInBundleId();

const track = (event: string, id: string, content?: string) =>
  sensorTrack.track(event, { content_info: { id, content } });

/** Records a downloaded bundle, so that `trackAppliedUpdate` recognises it after the next start. */
export function trackDownloadedUpdate(bundleId: string): void {
  SyncStorage.setItem(PENDING_BUNDLE_KEY, bundleId);
  track('hot_update_downloaded', bundleId);
}

/** Sends an analytics event when the app runs a downloaded bundle for the first time. */
export function trackAppliedUpdate(client: AppUpdater): void {
  const pendingId = SyncStorage.getItem(PENDING_BUNDLE_KEY);
  if (!pendingId) return;
  const id = getJsBundleIdAfterUpdate(pendingId, client);
  if (client.getBundleId() !== id) return;
  track('hot_update_applied', id);
  SyncStorage.removeItem(PENDING_BUNDLE_KEY);
}

export function trackFailedUpdate(bundleId: string, error: unknown): void {
  const message = error instanceof Error ? error.message : String(error);
  track('hot_update_failed', bundleId, message || 'Unknown hot update error');
}
