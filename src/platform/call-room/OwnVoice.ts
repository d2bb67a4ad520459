import { createFrameCutter } from './createFrameCutter';
import { listenToMicrophone } from './listenToMicrophone';
import { toVolume } from './toVolume';

interface VoiceOptions {
  /** Whether the room may hear nothing of the user now. */
  isSilenced(): boolean;
  send(frame: Int16Array<ArrayBuffer>): void;
  /** The microphone is gone, and no other could take its place. */
  onLost(): void;
}

/** What the user says, as the room hears it. */
export class OwnVoice {
  private microphone = new AbortController();
  private wasSilenced = false;
  private loudest = 0;

  constructor(private readonly options: VoiceOptions) {}

  async open(): Promise<void> {
    this.close();
    const { signal } = (this.microphone = new AbortController());
    try {
      await listenToMicrophone({
        signal,
        onSound: createFrameCutter((frame) => this.take(frame)),
        onLost: () => void this.open().catch(() => this.options.onLost()),
      });
    } catch (error) {
      if (!signal.aborted) throw error;
    }
  }

  private take(frame: Int16Array<ArrayBuffer>): void {
    const isSilenced = this.options.isSilenced();
    // The first frame afterwards began while the user was still silenced.
    if (isSilenced || this.wasSilenced) frame.fill(0);
    this.wasSilenced = isSilenced;
    this.loudest = Math.max(this.loudest, toVolume(frame));
    this.options.send(frame);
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
