import { waitWithTimeout } from '@/core/api';
import { createChildAbortController } from '@/core/events';
import {
  isContactMemorySyncPaused,
  pauseContactMemorySync,
  type MemorySyncPauseReason,
} from './memorySyncPause';
import { performContactMemorySync } from './performContactMemorySync';

interface MemoryUpload {
  /** Aborted when the upload has ended or must stop. */
  controller: AbortController;
  /** Settles when the upload has ended. */
  end: Promise<void>;
}

let latestUpload: MemoryUpload | undefined;

const getRunningUpload = (): MemoryUpload | undefined =>
  latestUpload?.controller.signal.aborted ? undefined : latestUpload;

/**
 * Uploads the memories that only this device has. If an upload is already running, returns its
 * promise and ignores `signal`. Does nothing while the sync is paused.
 */
export function syncAllContactMemories(signal?: AbortSignal): Promise<void> {
  if (isContactMemorySyncPaused()) return Promise.resolve();
  const runningUpload = getRunningUpload();
  if (runningUpload) return runningUpload.end;
  const controller = signal ? createChildAbortController(signal) : new AbortController();
  const end = performContactMemorySync(controller.signal).finally(() => controller.abort());
  latestUpload = { controller, end };
  return end;
}

/** After the sync is paused, a running upload has this long to stop before it is aborted. */
const MAX_WAIT_FOR_RUNNING_UPLOAD_MS = 10_000;

/**
 * Resolves when no upload can change the memories on this device any more. Uploads stay paused
 * until `resumeContactMemorySync` is called with the same reason. Never rejects.
 */
export async function pauseAndDrainContactMemorySync(reason: MemorySyncPauseReason): Promise<void> {
  pauseContactMemorySync(reason);
  const runningUpload = getRunningUpload();
  if (!runningUpload) return;
  // Ignore errors of the upload, because the caller that has started it handles them.
  await waitWithTimeout(runningUpload.end, MAX_WAIT_FOR_RUNNING_UPLOAD_MS).catch(() => undefined);
  // If the upload is still running after the timeout, abort it, so that it ignores the response
  // that it is waiting for.
  runningUpload.controller.abort();
}
