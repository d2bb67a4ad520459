import { createChildController } from '@/core/events';
import {
  isContactMemorySyncPaused,
  pauseContactMemorySync,
  type MemorySyncPauseReason,
} from './memorySyncPause';
import { performContactMemorySync } from './uploadAllMemories';

interface RunningUpload {
  /** Settles when the upload has ended. */
  end: Promise<void>;
  /** Stops the upload. Responses that arrive later are ignored. */
  abort: () => void;
}

/** The upload in progress. The app never runs more than one upload. */
let runningUpload: RunningUpload | undefined;

/**
 * Uploads the memories that only this device has. If an upload is already running, returns its
 * promise instead of starting another one.
 */
export function syncAllContactMemories(signal?: AbortSignal): Promise<void> {
  if (isContactMemorySyncPaused()) return Promise.resolve();
  if (runningUpload) return runningUpload.end;
  const controller = signal ? createChildController(signal) : new AbortController();
  const upload: RunningUpload = {
    abort: () => controller.abort(),
    end: performContactMemorySync(controller.signal).finally(() => {
      controller.abort();
      if (runningUpload === upload) runningUpload = undefined;
    }),
  };
  runningUpload = upload;
  return upload.end;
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
  const upload = runningUpload;
  if (!upload) return;
  await new Promise<void>((resolve) => {
    const timer = setTimeout(resolve, PAUSE_TIMEOUT_MS);
    const finish = () => {
      clearTimeout(timer);
      resolve();
    };
    upload.end.then(finish, finish);
  });
  upload.abort();
  if (runningUpload === upload) runningUpload = undefined;
}
