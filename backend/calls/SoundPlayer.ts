import type { CallMessageFromServer } from '@/platform/call-room/protocol';
import { createToken } from '../auth/secrets';

/** Sends the role's speech to the app, one sound at a time. */
export class SoundPlayer {
  private playing?: { id: string; sound: Buffer; finish: () => void };

  constructor(
    private readonly send: (message: CallMessageFromServer) => void,
    private readonly getSoundUrl: (id: string) => string,
  ) {}

  /** Resolves when the sound has been played or was stopped. */
  play(sound: Buffer): Promise<void> {
    return new Promise((resolve) => {
      const finish = () => {
        this.playing = undefined;
        resolve();
      };
      // Sounds can be loaded without signing in, so their ids must not be guessable.
      const id = createToken();
      this.playing = { id, sound, finish };
      this.send({ type: 'play', id, url: this.getSoundUrl(id) });
    });
  }

  findSound = (id: string) => (this.playing?.id === id ? this.playing.sound : undefined);

  /** Handles the app's message that a sound was played to its end. */
  handlePlayed(id: string): void {
    if (this.playing?.id === id) this.playing.finish();
  }

  stop(): void {
    if (!this.playing) return;
    this.send({ type: 'hush' });
    this.playing.finish();
  }
}
