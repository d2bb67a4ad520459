/**
 * Max number of characters to keep per conversation. Older texts are dropped, so roles may repeat
 * them.
 */
const MAX_HISTORY_CHARACTERS = 8000;

/**
 * Remembers the texts that roles have written in chats, posts and comments, so that they do not
 * repeat themselves. The prompt also contains a chat's latest messages, but may lack the role's
 * last reply.
 */
export class RoleMessageHistory {
  private readonly texts = new Map<string, string>();

  read(id: string): string {
    return this.texts.get(id) ?? '';
  }

  add(id: string, text: string): void {
    if (!id || !text) return;
    this.texts.set(id, `${this.read(id)}\n${text}`.slice(-MAX_HISTORY_CHARACTERS));
  }

  delete(id: string): void {
    this.texts.delete(id);
  }
}
