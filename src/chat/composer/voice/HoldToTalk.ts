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
import { discardRecording, keepRecording } from './keepRecording';
import { requestMicrophone } from './microphonePermission';

export interface TalkState {
  isRecording: boolean;
  /** Letting go now sends nothing. */
  isCancelling: boolean;
  /** Whole seconds, as they are counted for the message. */
  seconds: number;
}

/** Texts are translation keys. */
interface TalkListener {
  onChange: (state: TalkState) => void;
  onSend: (action: UserVoiceAction) => unknown;
  onTooShort: () => void;
  onFailure: (text: string) => void;
}

export const AT_REST: TalkState = { isRecording: false, isCancelling: false, seconds: 0 };
export const MOST_SECONDS = 60;

/** Why the microphone is asked for. */
const REASON = 'tascal 需要访问你的麦克风，以便正常使用麦克风功能';
/** A shorter press is a tap. */
const HOLD_MS = 300;
/** Less is a slip of the finger. */
const SHORTEST_MS = 1500;
/** The way up that means "no". */
const CANCEL_DISTANCE = 80;
/** The phone needs a moment to turn from playing to recording. */
const SETTLE_MS = 100;

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Records while the user holds, and sends when they let go. */
export class HoldToTalk {
  private recorder?: AudioRecorder;
  private state = AT_REST;
  private isAllowed = false;
  /** Grows when a hold ends: a start that is still under way is then too late. */
  private hold = 0;
  private timer?: ReturnType<typeof setTimeout>;
  /** A start or an end at a time, so that no microphone stays open, nor the phone set to it. */
  private readonly inTurn = createQueue();

  constructor(private readonly listener: TalkListener) {
    microphone.isAllowed().then(
      (isAllowed) => (this.isAllowed ||= isAllowed),
      () => undefined,
    );
  }

  /** The finger goes down. */
  press(): void {
    const { hold } = this;
    const isHeld = () => hold === this.hold;
    clearTimeout(this.timer);
    this.timer = setTimeout(() => {
      void this.inTurn(() => this.start(isHeld));
    }, HOLD_MS);
  }

  /** Tells how far the finger is from where it went down; above is negative. */
  move(distance: number): void {
    this.change({ isCancelling: distance < -CANCEL_DISTANCE });
  }

  release(): void {
    this.letGo();
    const { isRecording, isCancelling } = this.state;
    const isShort = (this.recorder?.getState().duration ?? 0) < SHORTEST_MS;
    if (isRecording) {
      if (isShort && !isCancelling) this.listener.onTooShort();
      void (isShort || isCancelling ? this.discard() : this.send());
    }
    this.change({ isCancelling: false });
  }

  /** The system has taken the finger away. */
  terminate(): void {
    this.letGo();
    if (this.state.isRecording) void this.discard();
    this.change({ isCancelling: false });
  }

  /** What is still recorded is lost. */
  end(): void {
    this.letGo();
    const { isRecording } = this.state;
    this.recorder?.release();
    this.recorder = undefined;
    if (isRecording) void this.inTurn(() => this.rest());
  }

  private letGo(): void {
    this.hold += 1;
    clearTimeout(this.timer);
  }

  private change(changes: Partial<TalkState>): void {
    const next = { ...this.state, ...changes };
    const names = Object.keys(next) as (keyof TalkState)[];
    if (names.every((name) => next[name] === this.state[name])) return;
    this.state = next;
    this.listener.onChange(next);
  }

  private async start(isHeld: () => boolean): Promise<void> {
    if (!isHeld() || this.state.isRecording) return;
    this.isAllowed ||= await requestMicrophone(REASON);
    if (!this.isAllowed || !isHeld()) return;
    voicePlaybackChannel.stopAll();
    try {
      await setAudioMode('recording');
      await pause(SETTLE_MS);
      if (!isHeld()) return;
      const recorder = (this.recorder ??= this.createRecorder());
      await recorder.prepare();
      if (isHeld()) recorder.start();
      // Lets the microphone go.
      else await recorder.stop();
    } catch (error) {
      logger.error('Failed to start recording', error);
      this.listener.onFailure('录音启动失败，请返回首页再进入');
    } finally {
      await this.rest();
    }
  }

  /** An iPhone that stays set to recording announces no message, and headphones sound like a phone. */
  private async rest(): Promise<void> {
    if (!this.state.isRecording) await endAudioMode('recording').catch(() => undefined);
  }

  private async stop(): Promise<Recording | undefined> {
    try {
      return await this.recorder?.stop();
    } finally {
      void this.inTurn(() => this.rest());
    }
  }

  private createRecorder(): AudioRecorder {
    const recorder = createAudioRecorder();
    recorder.subscribe(() => {
      const { isRecording, duration } = recorder.getState();
      const seconds = isRecording ? Math.ceil(duration / 1000) : 0;
      this.change({ isRecording, seconds });
      if (seconds < MOST_SECONDS) return;
      // The finger that lets go later finds nothing to do.
      void (this.state.isCancelling ? this.discard() : this.send());
    });
    return recorder;
  }

  private async discard(): Promise<void> {
    try {
      await discardRecording(await this.stop());
    } catch (error) {
      logger.error('Failed to stop recording', error);
    }
  }

  private async send(): Promise<void> {
    try {
      this.listener.onSend(await keepRecording(await this.stop()));
    } catch (error) {
      logger.error('Failed to keep a recording', error);
      this.listener.onFailure('语音消息录制失败，请重试');
    }
  }
}
