import type { PlayableSound, SoundOutput } from './deviceTypes';

interface QueuedSentence {
  id: string;
  sound: PlayableSound;
}

/**
 * Plays the sentences of the role (the AI character) one after another. Normally, the server waits
 * for `onPlayed` before it sends the next sentence.
 */
export class SpeechQueue {
  /** The sentences that have not been played to the end. The first one is playing now. */
  private sentences: QueuedSentence[] = [];

  constructor(
    private readonly output: SoundOutput,
    /** Called after each sentence, even if the sentence could not be played. */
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
    // If a sentence cannot be played, continue with the next one.
    await sentence.sound.play().catch(() => undefined);
    // Release the sound when it has ended, because phones allow only about 40 sounds at a time.
    sentence.sound.stop();
    const isCleared = this.sentences[0] !== sentence;
    if (isCleared) return;
    this.sentences.shift();
    this.onPlayed(sentence.id);
    void this.playNext();
  }

  /** Stops the current sentence and deletes the following ones, without calling `onPlayed`. */
  clear(): void {
    const stopped = this.sentences;
    this.sentences = [];
    stopped.forEach(({ sound }) => sound.stop());
  }
}
