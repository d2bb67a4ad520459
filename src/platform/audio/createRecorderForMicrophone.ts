import { createObservableState } from './createObservableState';
import { INITIAL_RECORDER_STATE } from './initialStates';
import type { AudioRecorder, Recording } from './types';

/** How often the recorder updates its duration and level. */
const STATUS_INTERVAL_MS = 100;

/** An open microphone, which can make one recording. */
export interface OpenedMicrophone {
  startRecording(): void;
  /** Returns the duration so far in milliseconds, and the current volume from 0 to 1. */
  getStatus(): { duration: number; level: number };
  /**
   * Ends the recording, if it was started, and frees the microphone. If this rejects, the
   * microphone is free, too.
   */
  close(): Promise<void>;
  /**
   * Saves the recording. Call this after `close`. Resolves to undefined if the recording is empty.
   */
  saveRecording(duration: number): Promise<Recording | undefined>;
}

/**
 * Creates a recorder for phones or browsers. `connectMicrophone` opens the microphone of the
 * platform, and is called for each recording.
 */
export function createRecorderForMicrophone(
  connectMicrophone: () => Promise<OpenedMicrophone>,
): AudioRecorder {
  const { change, ...state } = createObservableState(INITIAL_RECORDER_STATE);
  const isRecording = () => state.getState().isRecording;
  /** The open microphone. Undefined while the microphone is closed or still opening. */
  let microphone: OpenedMicrophone | undefined;
  /**
   * Whether the caller needs the microphone. If this becomes false while the microphone is opening,
   * the microphone is closed as soon as it is open.
   */
  let isNeeded = false;
  let isReleased = false;
  /** The running call of `prepare`, which concurrent calls share. */
  let preparation: Promise<void> | undefined;
  let statusTimer: ReturnType<typeof setInterval> | undefined;

  /**
   * Closes the microphone if it is open. Resolves to a function that saves the recording, so that
   * the caller can also discard the recording. Resolves to undefined if there is no recording.
   */
  async function endRecording(): Promise<(() => Promise<Recording | undefined>) | undefined> {
    clearInterval(statusTimer);
    const closing = microphone;
    microphone = undefined;
    if (!closing) return undefined;
    if (!isRecording()) {
      await closing.close();
      return undefined;
    }
    let duration = 0;
    try {
      // Read the duration first, because closing the microphone resets it.
      duration = closing.getStatus().duration;
      change({ isRecording: false, level: 0, duration });
    } finally {
      await closing.close();
    }
    return () => closing.saveRecording(duration);
  }

  /** Opens the microphone. Discards a recording that is still running. */
  async function replaceMicrophone(): Promise<void> {
    try {
      await endRecording();
      if (!isNeeded) return;
      const opened = await connectMicrophone();
      if (isNeeded) {
        microphone = opened;
        change(INITIAL_RECORDER_STATE);
      } else {
        // The caller has stopped or released the recorder while the microphone was opening. Close
        // the microphone, and ignore errors.
        opened.close().catch(() => undefined);
      }
    } finally {
      preparation = undefined;
    }
  }

  return {
    ...state,
    async prepare() {
      if (isReleased) return;
      isNeeded = true;
      preparation ??= replaceMicrophone();
      await preparation;
    },
    start() {
      const opened = microphone;
      if (!opened || isRecording()) return;
      opened.startRecording();
      statusTimer = setInterval(() => change(opened.getStatus()), STATUS_INTERVAL_MS);
      change({ isRecording: true });
    },
    async stop() {
      isNeeded = false;
      const saveRecording = await endRecording();
      return saveRecording?.();
    },
    release() {
      isReleased = true;
      isNeeded = false;
      // Ignore a failure, because the recording is no longer needed.
      endRecording().catch(() => undefined);
    },
  };
}
