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
import { requestMicrophone } from './microphonePermission';

export interface HoldToTalkState {
  isRecording: boolean;
  /** Whether the finger has moved far enough up that releasing it discards the recording. */
  isCancelling: boolean;
  /** The duration of the recording in whole seconds, rounded up. */
  seconds: number;
}

export const IDLE_STATE: HoldToTalkState = { isRecording: false, isCancelling: false, seconds: 0 };

interface HoldToTalkListener {
  onChange: (state: HoldToTalkState) => void;
  onSend: (action: UserVoiceAction) => unknown;
  onTooShort: () => void;
  /** Receives a translation key. */
  onFailure: (messageKey: string) => void;
}

/** The recording is sent when it reaches this duration. */
export const MAX_SECONDS = 60;
const MIN_DURATION_MS = 1500;
/** The recording starts after this time, so that a short press records nothing. */
const HOLD_DELAY_MS = 300;
/** How far up the finger must move to cancel, in pixels. */
const CANCEL_DISTANCE = 80;
/** The time that phones need to switch from playing to recording. */
const AUDIO_MODE_DELAY_MS = 100;

const MICROPHONE_REASON = 'tascal 需要访问你的麦克风，以便正常使用麦克风功能';

const delay = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * Records a voice message while the user holds a button, and sends it when they release the button.
 * Its methods never reject or throw: failures go to the listener.
 */
export class HoldToTalkRecorder {
  private recorder?: AudioRecorder;
  private state = IDLE_STATE;
  private isAllowed = false;
  /** Aborted when the user releases the button. The next press has a new controller. */
  private hold = new AbortController();
  private holdTimer?: ReturnType<typeof setTimeout>;
  /**
   * Starts recordings and restores the audio mode one after the other. Otherwise the phone could
   * stay in the recording mode.
   */
  private readonly enqueue = createQueue();

  constructor(private readonly listener: HoldToTalkListener) {
    microphone.isAllowed().then(
      (isAllowed) => (this.isAllowed ||= isAllowed),
      () => undefined,
    );
  }

  press(): void {
    const { signal } = this.hold;
    clearTimeout(this.holdTimer);
    this.holdTimer = setTimeout(() => {
      void this.enqueue(() => this.start(signal));
    }, HOLD_DELAY_MS);
  }

  /** Takes the vertical distance between the finger and the point of the press. Negative is up. */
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

  /** Discards the recording because the system has interrupted the press. */
  terminate(): void {
    this.endHold();
    if (this.state.isRecording) void this.discard();
    this.change({ isCancelling: false });
  }

  /** Discards the recording and frees the microphone. Call it when the button unmounts. */
  dispose(): void {
    this.endHold();
    const { isRecording } = this.state;
    this.recorder?.release();
    this.recorder = undefined;
    if (isRecording) void this.enqueue(() => this.restoreAudioMode());
  }

  private endHold(): void {
    this.hold.abort();
    this.hold = new AbortController();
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
    if (!this.isAllowed) this.isAllowed = await requestMicrophone(MICROPHONE_REASON);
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
        // Frees the microphone, which the prepared recorder occupies.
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
   * Ends the recording mode unless a recording is in progress. In that mode, iPhones play no
   * notification sounds, and headphones sound like a phone call.
   */
  private async restoreAudioMode(): Promise<void> {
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
      if (seconds < MAX_SECONDS) return;
      // Stopping the recorder ends `isRecording`, so the later release of the button does nothing.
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
