import { waitWithTimeout } from '@/core/api';
import { createChildAbortController } from '@/core/events';
import {
  isContactMemorySyncPaused,
  pauseContactMemorySync,
  type MemorySyncPauseReason,
} from './memorySyncPause';
import { performContactMemorySync } from './uploadAllMemories';

interface RunningMemoryUpload {
  /** Stops the upload. Responses that arrive after that are ignored. */
  controller: AbortController;
  /** The promise of the whole upload. Later callers wait for the same promise. */
  end: Promise<void>;
}

/** Undefined while no upload is running. The app never runs two uploads at the same time. */
let runningMemoryUpload: RunningMemoryUpload | undefined;

/** Stops an upload: its later responses are ignored, and the next upload can start. */
function abortUploadAndAllowNextOne(controller: AbortController): void {
  controller.abort();
  if (runningMemoryUpload?.controller === controller) runningMemoryUpload = undefined;
}

/**
 * Uploads the memories that only this device has. If an upload is already running, returns its
 * promise and ignores `signal`. Does nothing while the upload is paused.
 */
export function syncAllContactMemories(signal?: AbortSignal): Promise<void> {
  if (isContactMemorySyncPaused()) return Promise.resolve();
  if (runningMemoryUpload) return runningMemoryUpload.end;
  const controller = signal ? createChildAbortController(signal) : new AbortController();
  const end = performContactMemorySync(controller.signal).finally(() =>
    abortUploadAndAllowNextOne(controller),
  );
  runningMemoryUpload = { controller, end };
  return end;
}

/** When the sync is paused, how long to wait for an upload that is still in flight. */
const MAX_WAIT_FOR_RUNNING_UPLOAD_MS = 10_000;

/**
 * Pauses the upload and waits until it has stopped, or until a timeout. Never rejects. Afterwards,
 * no upload changes the memories on the device until `resumeContactMemorySync` is called with the
 * same reason.
 */
export async function pauseAndDrainContactMemorySync(reason: MemorySyncPauseReason): Promise<void> {
  pauseContactMemorySync(reason);
  if (!runningMemoryUpload) return;
  const { controller, end } = runningMemoryUpload;
  await waitWithTimeout(end, MAX_WAIT_FOR_RUNNING_UPLOAD_MS).catch(() => undefined);
  abortUploadAndAllowNextOne(controller);
}
