import {
  createAudioRecorder,
  deviceMicrophone,
  endAudioMode,
  setAudioMode,
  voicePlaybackChannel,
  type AudioRecorder,
  type Recording,
} from '@/platform/audio';
import { createTaskQueue } from '@/platform/queue';
import { requestMicrophonePermission } from './microphonePermission';

/** How long phones need to switch from playing to recording, in milliseconds. */
const DELAY_AFTER_AUDIO_MODE_CHANGE_MS = 100;

/**
 * Why the app needs the microphone, as a translation key. Do not correct the app's name in the key:
 * the translated texts contain the right name.
 */
const MICROPHONE_PERMISSION_REASON = 'tascal 需要访问你的麦克风，以便正常使用麦克风功能';

const delay = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * Asks for access to the microphone, and makes one recording at a time. The phone is in recording
 * mode only during a recording, because this mode changes how other sounds are played.
 */
export class MicrophoneSession {
  private recorder?: AudioRecorder;
  private isAllowed = false;
  /**
   * Cancels a recording that has not started yet. `cancelStart` then replaces this controller, so
   * that later recordings can start.
   */
  private startController = new AbortController();
  /**
   * A queue that starts recordings and resets the audio mode one after another. If these steps
   * overlapped, the phone could stay in recording mode.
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

  /**
   * Whether a recording is in progress. Already true while the recorder is starting, and already
   * false while it is stopping.
   */
  get isRecording(): boolean {
    return this.recorder?.getState().isRecording ?? false;
  }

  /** The duration of the current recording, in milliseconds. */
  get duration(): number {
    return this.recorder?.getState().duration ?? 0;
  }

  /**
   * Starts recording, unless `cancelStart` is called before the microphone is ready. Calls
   * `onFailure` if the microphone cannot be opened. Never rejects.
   */
  start(onFailure: (error: unknown) => void): Promise<void> {
    const { signal } = this.startController;
    return this.enqueue(async () => {
      if (signal.aborted || this.isRecording) return;
      try {
        if (!this.isAllowed) {
          this.isAllowed = await requestMicrophonePermission(MICROPHONE_PERMISSION_REASON);
        }
        if (!this.isAllowed || signal.aborted) return;
        await this.record(signal);
      } catch (error) {
        onFailure(error);
      }
      // If `record` was cancelled or has failed, the phone is still in recording mode.
      await this.endRecordingModeIfIdle();
    });
  }

  /** Cancels recordings that have not begun yet. A recording in progress continues. */
  cancelStart(): void {
    this.startController.abort();
    this.startController = new AbortController();
  }

  /**
   * Ends the recording immediately, and cancels recordings that have not begun yet. Resolves to
   * undefined if nothing was recorded. Rejects if the recording cannot be ended.
   */
  async stop(): Promise<Recording | undefined> {
    this.cancelStart();
    try {
      return await this.recorder?.stop();
    } finally {
      void this.enqueue(() => this.endRecordingModeIfIdle());
    }
  }

  /** Frees the microphone. If a recording is in progress, it is lost. */
  release(): void {
    this.cancelStart();
    const wasRecording = this.isRecording;
    this.recorder?.release();
    this.recorder = undefined;
    if (wasRecording) void this.enqueue(() => this.endRecordingModeIfIdle());
  }

  private async record(signal: AbortSignal): Promise<void> {
    voicePlaybackChannel.stopAll();
    await setAudioMode('recording');
    await delay(DELAY_AFTER_AUDIO_MODE_CHANGE_MS);
    if (signal.aborted) return;
    this.recorder ??= this.createRecorder();
    const { recorder } = this;
    await recorder.prepare();
    // `prepare` opens the microphone. If the recording was cancelled in the meantime, close the
    // microphone again.
    if (signal.aborted) await recorder.stop();
    else recorder.start();
  }

  private createRecorder(): AudioRecorder {
    const recorder = createAudioRecorder();
    recorder.subscribe(this.onChange);
    return recorder;
  }

  /**
   * Switches the phone back to normal playback, unless a recording is in progress. In recording
   * mode, iPhones play no notification sounds, and headphones sound like a phone call. Never
   * rejects: the audio mode does not affect a finished recording, so errors are ignored.
   */
  private async endRecordingModeIfIdle(): Promise<void> {
    if (!this.isRecording) await endAudioMode('recording').catch(() => undefined);
  }
}
