import { createFrameSplitter } from './createFrameSplitter';
import { listenToMicrophone } from './listenToMicrophone';
import { toVolume } from './toVolume';

/** Frames (short pieces of sound) above this volume count as speech. */
const SPEECH_VOLUME = 10;
/**
 * For how many frames the microphone still picks up an echo after the role has stopped speaking.
 */
const ECHO_FRAME_COUNT = 5;

interface VoiceSenderOptions {
  /** Whether to send silence in place of the user's voice. */
  isMuted(): boolean;
  /** Whether the microphone picks up what the role says. */
  isEchoing(): boolean;
  send(frame: Int16Array<ArrayBuffer>): void;
  /** Called when the microphone has failed and no other microphone is available. */
  onLost(): void;
}

/**
 * Sends the sound of the microphone to the server in frames (short pieces of sound). Sends silence
 * while the user is muted, and while the microphone picks up only the role's voice.
 */
export class VoiceSender {
  private microphone = new AbortController();
  private wasSilenced = false;
  private maxVolume = 0;
  private framesSinceEcho = 0;
  /** Whether the user has begun to speak while the role was silent, and is still speaking. */
  private isUserSpeaking = false;

  constructor(private readonly options: VoiceSenderOptions) {}

  /** Opens the microphone. Rejects if that fails, unless `close` was called in the meantime. */
  async open(): Promise<void> {
    this.close();
    this.microphone = new AbortController();
    const { signal } = this.microphone;
    try {
      await listenToMicrophone({
        signal,
        onSound: createFrameSplitter((frame) => this.sendFrame(frame)),
        onLost: () => {
          if (!signal.aborted) this.options.onLost();
        },
      });
    } catch (error) {
      if (!signal.aborted) throw error;
    }
  }

  private sendFrame(frame: Int16Array<ArrayBuffer>): void {
    const isMuted = this.options.isMuted();
    const isEchoing = this.options.isEchoing();
    const isLoud = !isMuted && toVolume(frame) > SPEECH_VOLUME;
    this.updateIsUserSpeaking(isLoud, isEchoing);
    // Continue to send the voice of a user who was already speaking when the role began, so that
    // the server interrupts the role.
    const isSilenced = isMuted || (isEchoing && !this.isUserSpeaking);
    // Also silence the next frame, because it still contains sound from before the change.
    if (isSilenced || this.wasSilenced) frame.fill(0);
    this.wasSilenced = isSilenced;
    this.maxVolume = Math.max(this.maxVolume, toVolume(frame));
    this.options.send(frame);
  }

  private updateIsUserSpeaking(isLoud: boolean, isEchoing: boolean): void {
    this.framesSinceEcho = isEchoing ? 0 : this.framesSinceEcho + 1;
    const canBeUser = isEchoing ? this.isUserSpeaking : this.framesSinceEcho > ECHO_FRAME_COUNT;
    this.isUserSpeaking = isLoud && canBeUser;
  }

  /** Returns the maximum volume since this function was last called, from 0 to 100. */
  takeMaxVolume(): number {
    const { maxVolume } = this;
    this.maxVolume = 0;
    return maxVolume;
  }

  close(): void {
    this.microphone.abort();
  }
}
