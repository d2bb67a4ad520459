import { logger } from '@/core/diagnostics';
import {
  createAudioRecorder,
  endAudioMode,
  microphone,
  setAudioMode,
  voicePlaybackChannel,
  type AudioRecorder,
  type Recording,
} from '@/platform/audio';
import { createQueue } from '@/platform/queue';
import type { UserVoiceAction } from '@/model';
import { deleteRecording, storeRecording } from './storeRecording';
import { requestMicrophonePermission } from './microphonePermission';

export interface HoldToTalkState {
  isRecording: boolean;
  /** Whether the finger has moved up so far that releasing it discards the recording. */
  isCancelling: boolean;
  /** The duration of the recording in whole seconds, rounded up. */
  seconds: number;
}

export const IDLE_STATE: HoldToTalkState = { isRecording: false, isCancelling: false, seconds: 0 };

interface HoldToTalkListener {
  onChange: (state: HoldToTalkState) => void;
  onSend: (action: UserVoiceAction) => unknown;
  onTooShort: () => void;
  /** Called with the translation key of an error message. */
  onFailure: (messageKey: string) => void;
}

/** The maximum duration of a recording. When the recording reaches this duration, it is sent. */
export const MAX_RECORDING_SECONDS = 60;
const MIN_DURATION_MS = 1500;
/**
 * The user must hold the button this long before the recording starts, so that a short press
 * records nothing.
 */
const HOLD_DELAY_MS = 300;
/** How far up the finger must move to cancel, in points. */
const CANCEL_DISTANCE = 80;
/** How long phones need to switch from playing to recording, in milliseconds. */
const AUDIO_MODE_DELAY_MS = 100;

const MICROPHONE_REASON = 'tascal 需要访问你的麦克风，以便正常使用麦克风功能';

const delay = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * Records a voice message while the user holds a button, and sends it when the user releases the
 * button. The methods never reject or throw: they report failures to `onFailure`.
 */
export class HoldToTalkRecorder {
  private recorder?: AudioRecorder;
  private state = IDLE_STATE;
  private isAllowed = false;
  /** Aborted when the user releases the button. Each press gets a new controller. */
  private holdController = new AbortController();
  private holdTimer?: ReturnType<typeof setTimeout>;
  /**
   * Runs the starts of recordings and the resets of the audio mode one after another. If they
   * overlapped, the phone could stay in recording mode.
   */
  private readonly enqueue = createQueue();

  constructor(private readonly listener: HoldToTalkListener) {
    microphone.isAllowed().then(
      (isAllowed) => (this.isAllowed ||= isAllowed),
      () => undefined,
    );
  }

  press(): void {
    const { signal } = this.holdController;
    clearTimeout(this.holdTimer);
    this.holdTimer = setTimeout(() => {
      void this.enqueue(() => this.start(signal));
    }, HOLD_DELAY_MS);
  }

  /**
   * Updates whether the user is cancelling. `distance` is how far the finger has moved vertically
   * since the press; negative values mean up.
   */
  move(distance: number): void {
    this.change({ isCancelling: distance < -CANCEL_DISTANCE });
  }

  release(): void {
    this.endHold();
    const { isRecording, isCancelling } = this.state;
    if (isRecording) {
      const duration = this.recorder?.getState().duration ?? 0;
      if (isCancelling) {
        void this.discard();
      } else if (duration < MIN_DURATION_MS) {
        this.listener.onTooShort();
        void this.discard();
      } else {
        void this.send();
      }
    }
    this.change({ isCancelling: false });
  }

  /** Discards the recording. Called when the system has interrupted the press. */
  terminate(): void {
    this.endHold();
    if (this.state.isRecording) void this.discard();
    this.change({ isCancelling: false });
  }

  /** Discards the recording and releases the microphone. Called when the button unmounts. */
  dispose(): void {
    this.endHold();
    const { isRecording } = this.state;
    this.recorder?.release();
    this.recorder = undefined;
    if (isRecording) void this.enqueue(() => this.restoreAudioMode());
  }

  private endHold(): void {
    this.holdController.abort();
    this.holdController = new AbortController();
    clearTimeout(this.holdTimer);
  }

  private change(changes: Partial<HoldToTalkState>): void {
    const next = { ...this.state, ...changes };
    const names = Object.keys(next) as (keyof HoldToTalkState)[];
    if (names.every((name) => next[name] === this.state[name])) return;
    this.state = next;
    this.listener.onChange(next);
  }

  /** Starts recording, unless the user releases the button first. */
  private async start(hold: AbortSignal): Promise<void> {
    if (hold.aborted || this.state.isRecording) return;
    if (!this.isAllowed) this.isAllowed = await requestMicrophonePermission(MICROPHONE_REASON);
    if (!this.isAllowed || hold.aborted) return;
    voicePlaybackChannel.stopAll();
    try {
      await setAudioMode('recording');
      await delay(AUDIO_MODE_DELAY_MS);
      if (hold.aborted) return;
      this.recorder ??= this.createRecorder();
      const { recorder } = this;
      await recorder.prepare();
      if (hold.aborted) {
        // Release the microphone, which the prepared recorder still occupies.
        await recorder.stop();
        return;
      }
      recorder.start();
    } catch (error) {
      logger.error('Failed to start recording', error);
      this.listener.onFailure('录音启动失败，请返回首页再进入');
    } finally {
      await this.restoreAudioMode();
    }
  }

  /**
   * Leaves the recording mode, unless a recording is in progress. In recording mode, iPhones play
   * no notification sounds, and headphones sound like a phone call.
   */
  private async restoreAudioMode(): Promise<void> {
    // Some devices refuse to change the audio mode. Recording works nevertheless.
    if (!this.state.isRecording) await endAudioMode('recording').catch(() => undefined);
  }

  private async stop(): Promise<Recording | undefined> {
    try {
      return await this.recorder?.stop();
    } finally {
      void this.enqueue(() => this.restoreAudioMode());
    }
  }

  private createRecorder(): AudioRecorder {
    const recorder = createAudioRecorder();
    recorder.subscribe(() => {
      const { isRecording, duration } = recorder.getState();
      const seconds = isRecording ? Math.ceil(duration / 1000) : 0;
      this.change({ isRecording, seconds });
      if (seconds < MAX_RECORDING_SECONDS) return;
      // Stopping the recorder also resets `isRecording`, so that the recording is not sent a second
      // time when the user releases the button.
      if (this.state.isCancelling) void this.discard();
      else void this.send();
    });
    return recorder;
  }

  private async discard(): Promise<void> {
    try {
      const recording = await this.stop();
      if (recording) await deleteRecording(recording);
    } catch (error) {
      logger.error('Failed to stop recording', error);
    }
  }

  private async send(): Promise<void> {
    try {
      const recording = await this.stop();
      if (!recording) throw new Error('Nothing was recorded');
      const action = await storeRecording(recording);
      this.listener.onSend(action);
    } catch (error) {
      logger.error('Failed to keep a recording', error);
      this.listener.onFailure('语音消息录制失败，请重试');
    }
  }
}
