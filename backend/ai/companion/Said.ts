/** So many characters are kept of each place, so that roles do not repeat themselves. */
const remembered = 8000;

/** What roles have said in their chats and under each moment; the app may not know of it yet. */
export class Said {
  private readonly texts = new Map<string, string>();

  read(place: string): string {
    return this.texts.get(place) ?? '';
  }

  add(place: string, text: string): void {
    if (place && text) this.texts.set(place, `${this.read(place)}\n${text}`.slice(-remembered));
  }
}
