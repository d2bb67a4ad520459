/** A voice needs ten a second, and nobody is waited for longer than 15 seconds. */
const KEPT = 250;

/**
 * What one side of a call has said to the other. When their line breaks, nobody can tell what of it
 * has arrived, until the other side says how much that was.
 */
export class Outbox<Message> {
  private count = 0;
  private last: Message[] = [];

  add(message: Message): void {
    this.count += 1;
    this.last.push(message);
    if (this.last.length > KEPT) this.last.shift();
  }

  /** What the other side lacks, who has received so many. */
  getMissing(received: number): Message[] {
    const missing = Math.max(0, this.count - received);
    return missing > 0 ? this.last.slice(-missing) : [];
  }
}
