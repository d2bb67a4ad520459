/** Older texts are dropped: roles may repeat what they said long ago. */
const MAX_SPOKEN_LENGTH = 8000;

/**
 * What roles have said, by conversation id or moment id. The app may ask for the next reply before
 * its prompts contain the last one.
 */
export class SpokenTexts {
  private readonly texts = new Map<string, string>();

  read(id: string): string {
    return this.texts.get(id) ?? '';
  }

  add(id: string, text: string): void {
    if (!id || !text) return;
    this.texts.set(id, `${this.read(id)}\n${text}`.slice(-MAX_SPOKEN_LENGTH));
  }

  delete(id: string): void {
    this.texts.delete(id);
  }
}
