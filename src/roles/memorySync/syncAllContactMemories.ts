import { waitWithTimeout } from '@/core/api';
import { createChildController } from '@/core/events';
import {
  isContactMemorySyncPaused,
  pauseContactMemorySync,
  type MemorySyncPauseReason,
} from './memorySyncPause';
import { performContactMemorySync } from './uploadAllMemories';

interface RunningUpload {
  /** After an abort, the upload ignores the responses that arrive later. */
  controller: AbortController;
  /** Settles when the upload has ended. */
  end: Promise<void>;
}

/** The upload in progress. The app never runs more than one upload. */
let runningUpload: RunningUpload | undefined;

/** Makes an upload ignore later responses, and allows the next upload to start. */
function endUpload(controller: AbortController): void {
  controller.abort();
  if (runningUpload?.controller === controller) runningUpload = undefined;
}

/**
 * Uploads the memories that only this device has, until the signal is aborted. If an upload is
 * already running, returns its promise instead of starting another one. In this case, the signal
 * has no effect. Does nothing while the upload is paused.
 */
export function syncAllContactMemories(signal?: AbortSignal): Promise<void> {
  if (isContactMemorySyncPaused()) return Promise.resolve();
  if (runningUpload) return runningUpload.end;
  const controller = signal ? createChildController(signal) : new AbortController();
  const end = performContactMemorySync(controller.signal).finally(() => endUpload(controller));
  runningUpload = { controller, end };
  return end;
}

/** The max time for which a pause waits for the upload request in flight, in milliseconds. */
const PAUSE_TIMEOUT_MS = 10_000;

/**
 * Pauses the upload and waits until it has stopped, or until a timeout. Never rejects. Afterwards,
 * no upload changes the memories on the device until `resumeContactMemorySync` is called with the
 * same reason.
 */
export async function pauseAndDrainContactMemorySync(reason: MemorySyncPauseReason): Promise<void> {
  pauseContactMemorySync(reason);
  if (!runningUpload) return;
  const { controller, end } = runningUpload;
  await waitWithTimeout(end, PAUSE_TIMEOUT_MS).catch(() => undefined);
  endUpload(controller);
}
