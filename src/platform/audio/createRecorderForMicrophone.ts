import { createObservableState } from './createObservableState';
import { INITIAL_RECORDER_STATE } from './initialStates';
import type { AudioRecorder, Recording } from './types';

/** How often the recorder updates its duration and level. */
const STATUS_INTERVAL_MS = 100;

/** An open microphone, which can make one recording. */
export interface MicrophoneHandle {
  startRecording(): RunningRecording;
  /**
   * Frees the microphone. Do not call this after `startRecording`: the recording frees the
   * microphone when it ends.
   */
  close(): void;
}

/**
 * A recording in progress. `finish` and `discard` end it and free the microphone, even if they
 * reject.
 */
export interface RunningRecording {
  /** Returns the duration so far in milliseconds, and the current volume from 0 to 1. */
  getStatus(): { duration: number; level: number };
  /** Saves the recording. Resolves to undefined if the recording is empty. */
  finish(duration: number): Promise<Recording | undefined>;
  discard(): Promise<void>;
}

interface RecordingState {
  kind: 'recording';
  recording: RunningRecording;
  statusTimer: ReturnType<typeof setInterval>;
}

type MicrophoneState =
  | { kind: 'closed' }
  | { kind: 'opening' }
  | { kind: 'open'; microphone: MicrophoneHandle }
  | RecordingState
  /** The recorder cannot be used again. */
  | { kind: 'released' };

/**
 * Creates a recorder. `connectMicrophone` opens the microphone for each recording. On phones, it
 * must first wait until the previous recording has released the microphone.
 */
export function createRecorderForMicrophone(
  connectMicrophone: () => Promise<MicrophoneHandle>,
): AudioRecorder {
  const { change, ...observableState } = createObservableState(INITIAL_RECORDER_STATE);
  let state: MicrophoneState = { kind: 'closed' };
  /**
   * Settles when the microphone is open, or cannot be opened. Concurrent calls of `prepare` share
   * this promise.
   */
  let opening: Promise<void> | undefined;
  /**
   * Whether the caller still waits for the microphone. False if `stop` or `release` was called
   * while the microphone was opening.
   */
  const isStillNeeded = () => state.kind === 'opening';

  /**
   * Stops the status timer, and notifies the listeners that the recording has ended. Returns the
   * duration of the recording in milliseconds.
   */
  function endStatusUpdates({ recording, statusTimer }: RecordingState): number {
    clearInterval(statusTimer);
    const { duration } = recording.getStatus();
    change({ isRecording: false, level: 0, duration });
    return duration;
  }

  /** Frees the microphone if it is open. If a recording is running, it is lost. */
  async function closeMicrophone(previous: MicrophoneState): Promise<void> {
    if (previous.kind === 'open') previous.microphone.close();
    if (previous.kind !== 'recording') return;
    endStatusUpdates(previous);
    await previous.recording.discard();
  }

  async function openMicrophone(previous: MicrophoneState): Promise<void> {
    try {
      // Ignore errors, because `closeMicrophone` frees the microphone even if it rejects.
      await closeMicrophone(previous).catch(() => undefined);
      if (!isStillNeeded()) return;
      const microphone = await connectMicrophone();
      if (isStillNeeded()) {
        state = { kind: 'open', microphone };
        change(INITIAL_RECORDER_STATE);
      } else {
        microphone.close();
      }
    } finally {
      opening = undefined;
      if (isStillNeeded()) state = { kind: 'closed' };
    }
  }

  return {
    ...observableState,
    async prepare() {
      if (state.kind === 'released') return;
      const previous = state;
      state = { kind: 'opening' };
      opening ??= openMicrophone(previous);
      await opening;
    },
    start() {
      if (state.kind !== 'open') return;
      const recording = state.microphone.startRecording();
      const statusTimer = setInterval(() => change(recording.getStatus()), STATUS_INTERVAL_MS);
      state = { kind: 'recording', recording, statusTimer };
      change({ isRecording: true });
    },
    async stop() {
      if (state.kind === 'released') return undefined;
      const previous = state;
      state = { kind: 'closed' };
      if (previous.kind === 'recording') {
        // Read the duration first, because phones reset it when the recording ends.
        const duration = endStatusUpdates(previous);
        return previous.recording.finish(duration);
      }
      await closeMicrophone(previous);
      return undefined;
    },
    release() {
      const previous = state;
      state = { kind: 'released' };
      // Ignore a failure, because the recording is no longer needed.
      closeMicrophone(previous).catch(() => undefined);
    },
  };
}
