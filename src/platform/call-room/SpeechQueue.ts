import type { Sound, SoundOutput } from './deviceTypes';

interface Sentence {
  id: string;
  sound: Sound;
}

/** Plays the role's sentences one after the other. The next ones load while one is playing. */
export class SpeechQueue {
  /** The first sentence is playing. */
  private sentences: Sentence[] = [];

  constructor(
    private readonly output: SoundOutput,
    /** Called after each sentence, even if it could not be played: the server waits for this. */
    private readonly onPlayed: (id: string) => void,
  ) {}

  get isSpeaking(): boolean {
    return this.sentences.length > 0;
  }

  add(id: string, url: string): void {
    this.sentences.push({ id, sound: this.output.load(url) });
    if (this.sentences.length === 1) void this.playNext();
  }

  private async playNext(): Promise<void> {
    const [sentence] = this.sentences;
    if (!sentence) return;
    await sentence.sound.play().catch(() => undefined);
    // Phones can hold only about 40 sounds, so release each after its end.
    sentence.sound.stop();
    const isCleared = this.sentences[0] !== sentence;
    if (isCleared) return;
    this.sentences.shift();
    this.onPlayed(sentence.id);
    void this.playNext();
  }

  /** Stops the current sentence and drops the others. `onPlayed` is not called for them. */
  clear(): void {
    const stopped = this.sentences;
    this.sentences = [];
    stopped.forEach(({ sound }) => sound.stop());
  }
}
