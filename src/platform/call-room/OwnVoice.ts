import { createFrameCutter } from './createFrameCutter';
import { listenToMicrophone } from './listenToMicrophone';
import { toVolume } from './toVolume';

/** A volume above it is speech. */
const VOICE_LEVEL = 10;
/** Frames after which nothing of the role's last words is in the air any more. */
const ECHO_LASTS = 5;

interface VoiceOptions {
  /** Whether the room may hear nothing of the user. */
  isMuted(): boolean;
  /** Whether the microphone picks up what the role says. */
  isEchoing(): boolean;
  send(frame: Int16Array<ArrayBuffer>): void;
  /** The microphone is gone, and no other could take its place. */
  onLost(): void;
}

/** What the user says, as the room hears it. */
export class OwnVoice {
  private microphone = new AbortController();
  private wasSilenced = false;
  private loudest = 0;
  /** For so many frames the role has been silent. */
  private quietFor = 0;
  private hasWord = false;

  constructor(private readonly options: VoiceOptions) {}

  async open(): Promise<void> {
    this.close();
    const { signal } = (this.microphone = new AbortController());
    try {
      await listenToMicrophone({
        signal,
        onSound: createFrameCutter((frame) => this.take(frame)),
        onLost: () => {
          if (!signal.aborted) this.options.onLost();
        },
      });
    } catch (error) {
      if (!signal.aborted) throw error;
    }
  }

  private take(frame: Int16Array<ArrayBuffer>): void {
    const isMuted = this.options.isMuted();
    const isOnlyEcho = this.isOnlyEcho(!isMuted && toVolume(frame) > VOICE_LEVEL);
    const isSilenced = isMuted || isOnlyEcho;
    // The first frame afterwards began while the user was still silenced.
    if (isSilenced || this.wasSilenced) frame.fill(0);
    this.wasSilenced = isSilenced;
    this.loudest = Math.max(this.loudest, toVolume(frame));
    this.options.send(frame);
  }

  /** Who is speaking when the role begins goes on being heard, so that the role gives way. */
  private isOnlyEcho(isLoud: boolean): boolean {
    const isEchoing = this.options.isEchoing();
    this.quietFor = isEchoing ? 0 : this.quietFor + 1;
    this.hasWord = isLoud && (isEchoing ? this.hasWord : this.quietFor > ECHO_LASTS);
    return isEchoing && !this.hasWord;
  }

  /** The loudest that it was since this was last asked. */
  takeVolume(): number {
    const { loudest } = this;
    this.loudest = 0;
    return loudest;
  }

  close(): void {
    this.microphone.abort();
  }
}
