import type { Turn } from './Ear';

type Words = Promise<string | undefined>;

/**
 * Puts into words what the user says, one turn at a time. It begins in the pause after the last
 * word, and begins anew if the user goes on.
 */
export class TurnHearing {
  private last: Words = Promise.resolve('');
  private isHearing = false;
  /** What was heard before it was certain that the user had finished. */
  private early?: { saidMs: number; words: Words };

  constructor(private readonly hearWave: (wave: Buffer) => Words) {}

  hearEarly({ wave, saidMs }: Turn): void {
    // Whoever is late already loses nothing by waiting for the whole turn.
    if (!this.isHearing) this.early = { saidMs, words: this.hearNext(wave) };
  }

  hear({ wave, saidMs }: Turn): Words {
    const { early } = this;
    this.early = undefined;
    return early?.saidMs === saidMs ? early.words : this.hearNext(wave);
  }

  private hearNext(wave: Buffer): Words {
    this.isHearing = true;
    const words = this.last.then(() => this.hearWave(wave));
    this.last = words;
    void words.then(() => {
      if (words === this.last) this.isHearing = false;
    });
    return words;
  }
}
