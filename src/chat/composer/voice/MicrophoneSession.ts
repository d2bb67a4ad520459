import {
  deviceMicrophone,
  endAudioMode,
  setAudioMode,
  startRecording,
  voicePlaybackChannel,
  type Recording,
  type RunningRecording,
} from '@/platform/audio';
import { createTaskQueue } from '@/platform/queue';
import { requestMicrophonePermission } from './microphonePermission';

/** How long phones need to switch from playing to recording, in milliseconds. */
const DELAY_AFTER_AUDIO_MODE_CHANGE_MS = 100;

/** How often the duration of a recording is updated. */
const PROGRESS_INTERVAL_MS = 100;

const delay = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * Asks for access to the microphone, and makes one recording at a time. To end a recording, abort
 * the signal of `start` if the recording has not begun yet, and otherwise call `stop`. The microphone
 * is open only during a recording.
 */
export class MicrophoneSession {
  private recording: RunningRecording | undefined;
  private progressTimer: ReturnType<typeof setInterval> | undefined;
  private isAllowed = false;
  /**
   * A queue for starting recordings and resetting the audio mode. If these steps overlapped, the
   * phone could stay in recording mode.
   */
  private readonly enqueue = createTaskQueue();

  /** `onChange` is called when a recording starts or ends, and while its duration grows. */
  constructor(private readonly onChange: () => void) {
    // Check the permission early, so that the first recording does not have to wait for the check.
    deviceMicrophone.isAllowed().then(
      (isAllowed) => (this.isAllowed ||= isAllowed),
      () => undefined,
    );
  }

  /** Whether a recording is in progress. Becomes false as soon as `stop` is called. */
  get isRecording(): boolean {
    return this.recording !== undefined;
  }

  /** The duration of the current recording, in milliseconds. */
  get duration(): number {
    return this.recording?.getDuration() ?? 0;
  }

  /**
   * Resolves without a recording if the user denies access to the microphone or `signal` is aborted
   * first. Rejects if the microphone cannot be opened. Can be called while the previous recording
   * is still stopping.
   */
  start(signal: AbortSignal): Promise<void> {
    return this.enqueue(async () => {
      if (signal.aborted || this.isRecording) return;
      if (!this.isAllowed) {
        this.isAllowed = await requestMicrophonePermission('voiceMessage');
      }
      if (signal.aborted || !this.isAllowed) return;
      voicePlaybackChannel.stopAll();
      try {
        await setAudioMode('recording');
        await delay(DELAY_AFTER_AUDIO_MODE_CHANGE_MS);
        if (signal.aborted) return;
        this.recording = await startRecording(signal);
        if (!this.recording) return;
        this.progressTimer = setInterval(this.onChange, PROGRESS_INTERVAL_MS);
        this.onChange();
      } finally {
        await this.endRecordingModeIfIdle();
      }
    });
  }

  /**
   * Ends the recording. Resolves to undefined if nothing was recorded. Rejects if the recording
   * cannot be ended.
   */
  async stop(): Promise<Recording | undefined> {
    const { recording } = this;
    this.recording = undefined;
    clearInterval(this.progressTimer);
    this.onChange();
    try {
      return await recording?.stop();
    } finally {
      void this.enqueue(() => this.endRecordingModeIfIdle());
    }
  }

  /**
   * In recording mode, iPhones play no notification sounds, and headphones sound like a phone call.
   * Never rejects, because the audio mode does not affect a finished recording.
   */
  private async endRecordingModeIfIdle(): Promise<void> {
    if (!this.isRecording) await endAudioMode('recording').catch(() => undefined);
  }
}
