import type { Sound, SoundOutput } from './deviceTypes';

interface Sentence {
  id: string;
  sound: Sound;
}

/** Plays what is said one after the other. Each sentence loads while those before it play. */
export class SpeechQueue {
  private sentences: Sentence[] = [];

  constructor(
    private readonly output: SoundOutput,
    /** Also called for a sentence that cannot be played, so that nobody waits for it. */
    private readonly onPlayed: (id: string) => void,
  ) {}

  get isSpeaking(): boolean {
    return this.sentences.length > 0;
  }

  say(id: string, url: string): void {
    this.sentences.push({ id, sound: this.output.load(url) });
    if (this.sentences.length === 1) void this.playNext();
  }

  private async playNext(): Promise<void> {
    const [sentence] = this.sentences;
    if (!sentence) return;
    await sentence.sound.play().catch(() => undefined);
    // A phone has room for some forty sounds, until they are let go.
    sentence.sound.stop();
    if (this.sentences[0] !== sentence) return;
    this.sentences.shift();
    this.onPlayed(sentence.id);
    void this.playNext();
  }

  hush(): void {
    const silenced = this.sentences;
    this.sentences = [];
    silenced.forEach(({ sound }) => sound.stop());
  }
}
