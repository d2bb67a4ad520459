import {
  createAudioRecorder,
  deviceMicrophone,
  endAudioMode,
  setAudioMode,
  voicePlaybackChannel,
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
  private readonly recorder = createAudioRecorder();
  private isAllowed = false;
  /**
   * A queue for starting recordings and resetting the audio mode. If these steps overlapped, the
   * phone could stay in recording mode.
   */
  private readonly enqueue = createTaskQueue();

  /** `onChange` is called when a recording starts or ends, and while its duration grows. */
  constructor(onChange: () => void) {
    this.recorder.subscribe(onChange);
    // Check the permission early, so that the first recording does not have to wait for the check.
    deviceMicrophone.isAllowed().then(
      (isAllowed) => (this.isAllowed ||= isAllowed),
      () => undefined,
    );
  }

  /** Whether a recording is in progress. False as soon as `stop` is called. */
  get isRecording(): boolean {
    return this.recorder.getState().isRecording;
  }

  /** The duration of the current recording, in milliseconds. */
  get duration(): number {
    return this.recorder.getState().duration;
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
        this.isAllowed = await requestMicrophonePermission(MICROPHONE_PERMISSION_REASON);
      }
      if (signal.aborted || !this.isAllowed) return;
      voicePlaybackChannel.stopAll();
      try {
        await setAudioMode('recording');
        await delay(DELAY_AFTER_AUDIO_MODE_CHANGE_MS);
        if (signal.aborted) return;
        await this.recorder.prepare();
        // `prepare` has opened the microphone, so close it if the recording was cancelled.
        if (signal.aborted) await this.recorder.stop();
        else this.recorder.start();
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
    try {
      return await this.recorder.stop();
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
