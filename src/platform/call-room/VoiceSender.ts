import { createAudioFrameSplitter } from './createAudioFrameSplitter';
import { listenToMicrophone } from './listenToMicrophone';
import { measureVolume } from './measureVolume';
import { MicrophoneEchoFilter } from './MicrophoneEchoFilter';

interface VoiceSenderOptions {
  /** Whether to send silence in place of the user's voice. */
  isMuted: () => boolean;
  /**
   * Whether the microphone picks up the voice of the role (the AI character) from the loudspeaker.
   */
  isEchoing: () => boolean;
  send: (frame: Int16Array<ArrayBuffer>) => void;
  /** Called when the microphone has failed and no other microphone is available. */
  onLost: () => void;
}

/**
 * Sends the sound of the microphone to the server in frames (short pieces of sound). Sends silence
 * while the user is muted, and while the microphone picks up only the role's voice.
 */
export class VoiceSender {
  /** Closes the microphone when aborted. */
  private microphoneController = new AbortController();
  private readonly filter = new MicrophoneEchoFilter();
  private maxVolume = 0;

  constructor(private readonly options: VoiceSenderOptions) {}

  /**
   * Opens the microphone. Resolves when the microphone is open, or was closed again by `close`.
   * Rejects if it cannot be opened.
   */
  async open(): Promise<void> {
    this.close();
    this.microphoneController = new AbortController();
    const { signal } = this.microphoneController;
    try {
      await listenToMicrophone({
        signal,
        onSound: createAudioFrameSplitter((frame) => this.sendFrame(frame)),
        onLost: () => {
          if (!signal.aborted) this.options.onLost();
        },
      });
    } catch (error) {
      // After `close`, the failure no longer matters.
      if (!signal.aborted) throw error;
    }
  }

  private sendFrame(frame: Int16Array<ArrayBuffer>): void {
    const { isMuted, isEchoing, send } = this.options;
    const volume = measureVolume(frame);
    const isSilenced = this.filter.shouldSilence({
      volume,
      isMuted: isMuted(),
      isEchoing: isEchoing(),
    });
    if (isSilenced) frame.fill(0);
    else this.maxVolume = Math.max(this.maxVolume, volume);
    send(frame);
  }

  /** Returns the maximum volume since this function was last called, from 0 to 100. */
  takeMaxVolume(): number {
    const { maxVolume } = this;
    this.maxVolume = 0;
    return maxVolume;
  }

  close(): void {
    this.microphoneController.abort();
  }
}
