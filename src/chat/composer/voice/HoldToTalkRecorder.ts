import { logger } from '@/core/diagnostics';
import type { UserVoiceMessageContent } from '@/model';
import { MicrophoneSession } from './MicrophoneSession';
import { deleteRecording, storeRecordingAndBuildMessage } from './storeRecordingAndBuildMessage';

export interface HoldToTalkState {
  isRecording: boolean;
  /**
   * Whether the finger has moved up far enough to cancel. If the user then lifts the finger, the
   * recording is discarded.
   */
  isCancelling: boolean;
  /** The duration of the recording in whole seconds, rounded up. */
  seconds: number;
}

export const IDLE_RECORDER_STATE: HoldToTalkState = {
  isRecording: false,
  isCancelling: false,
  seconds: 0,
};

interface HoldToTalkCallbacks {
  onChange: (state: HoldToTalkState) => void;
  /** If this throws, the user sees the same message as after a failed recording. */
  onSend: (message: UserVoiceMessageContent) => void;
  onTooShort: () => void;
  /** Called with the translation key of an error message. */
  onFailure: (messageKey: string) => void;
}

/**
 * A recording ends when its duration, rounded up to whole seconds, reaches this value. This happens
 * just after 59 seconds, when the countdown on the screen reaches 0.
 */
export const MAX_RECORDING_SECONDS = 60;
const MIN_RECORDING_MS = 1500;
/**
 * The user must hold the button this long before the recording starts, so that a short press
 * records nothing.
 */
const HOLD_DELAY_MS = 300;
/** How far up the finger must move to cancel, in points. */
const CANCEL_DISTANCE = 80;

/**
 * Records a voice message while the user holds a button, and sends it when the user releases the
 * button. The methods never reject or throw: they report failures to `onFailure`.
 */
export class HoldToTalkRecorder {
  private readonly microphone = new MicrophoneSession(() => this.handleMicrophoneChange());
  /** The state that the button shows. */
  private state = IDLE_RECORDER_STATE;
  private isDisposed = false;
  /**
   * Aborted when the press ends. This cancels a recording that has not begun yet. A recording in
   * progress continues until `send` or `discard` ends it.
   */
  private pressController = new AbortController();

  constructor(private readonly callbacks: HoldToTalkCallbacks) {}

  press(): void {
    this.pressController.abort();
    this.pressController = new AbortController();
    const { signal } = this.pressController;
    setTimeout(() => {
      if (!signal.aborted) void this.start(signal);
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
    this.pressController.abort();
    this.sendOrDiscard();
    this.change({ isCancelling: false });
  }

  /** Discards the recording. Called when the system has interrupted the press. */
  cancelPress(): void {
    this.pressController.abort();
    if (this.microphone.isRecording) void this.discard();
    this.change({ isCancelling: false });
  }

  /** Discards the recording. Called when the button unmounts. */
  dispose(): void {
    this.isDisposed = true;
    this.cancelPress();
  }

  /** Changes the state. Calls `onChange` only if a value is new, because `move` is called often. */
  private change(changes: Partial<HoldToTalkState>): void {
    const next = { ...this.state, ...changes };
    const names = Object.keys(next) as (keyof HoldToTalkState)[];
    const isUnchanged = names.every((name) => next[name] === this.state[name]);
    if (isUnchanged) return;
    this.state = next;
    this.callbacks.onChange(next);
  }

  /** Updates the duration. Ends the recording when it reaches its maximum duration. */
  private handleMicrophoneChange(): void {
    const { isRecording, duration } = this.microphone;
    const seconds = isRecording ? Math.ceil(duration / 1000) : 0;
    this.change({ isRecording, seconds });
    if (seconds >= MAX_RECORDING_SECONDS) this.sendOrDiscard();
  }

  /**
   * Ends the recording. Sends it, unless it is too short or the user is cancelling. Does nothing if
   * no recording is in progress, for example because the time limit has already ended it.
   */
  private sendOrDiscard(): void {
    // `isRecording` becomes false as soon as `discard` or `send` begins to stop the microphone, so
    // a second call does nothing.
    const { isRecording, duration } = this.microphone;
    if (!isRecording) return;
    if (this.state.isCancelling) {
      void this.discard();
    } else if (duration < MIN_RECORDING_MS) {
      this.callbacks.onTooShort();
      void this.discard();
    } else {
      void this.send();
    }
  }

  private async start(signal: AbortSignal): Promise<void> {
    try {
      await this.microphone.start(signal);
    } catch (error) {
      logger.error('Failed to start recording', error);
      if (!this.isDisposed) this.callbacks.onFailure('录音启动失败，请返回首页再进入');
    }
  }

  private async discard(): Promise<void> {
    try {
      const recording = await this.microphone.stop();
      if (recording) await deleteRecording(recording);
    } catch (error) {
      logger.error('Failed to stop recording', error);
    }
  }

  private async send(): Promise<void> {
    try {
      const recording = await this.microphone.stop();
      if (!recording) throw new Error('Nothing was recorded');
      const message = await storeRecordingAndBuildMessage(recording);
      this.callbacks.onSend(message);
    } catch (error) {
      logger.error('Failed to send a recording', error);
      // Show this error even if the user has left the screen. Otherwise, the user would believe
      // that the recording was sent.
      this.callbacks.onFailure('语音消息录制失败，请重试');
    }
  }
}
