import type { FromRoom } from '@/platform/call-room/wire';
import { createToken } from '../auth/secrets';

/** Has the app play what the role says, one sound at a time. */
export class Mouth {
  private playing?: { id: string; sound: Buffer; finish: () => void };

  constructor(
    private readonly send: (message: FromRoom) => void,
    /** Where the app finds a sound. */
    private readonly toAddress: (id: string) => string,
  ) {}

  /** Resolves once the sound has been heard, or will not be any more. */
  play(sound: Buffer): Promise<void> {
    return new Promise((resolve) => {
      const finish = () => {
        this.playing = undefined;
        resolve();
      };
      // Whoever knows the id can hear the sound.
      const id = createToken();
      this.playing = { id, sound, finish };
      this.send({ type: 'play', id, url: this.toAddress(id) });
    });
  }

  findSound = (id: string) => (this.playing?.id === id ? this.playing.sound : undefined);

  /** The app has played a sound. */
  takePlayed(id: string): void {
    if (this.playing?.id === id) this.playing.finish();
  }

  hush(): void {
    if (!this.playing) return;
    this.send({ type: 'hush' });
    this.playing.finish();
  }
}
