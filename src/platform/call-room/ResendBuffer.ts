/**
 * The maximum number of stored messages. This is enough to repeat all messages of the last 15
 * seconds after a reconnect: the user's voice needs ten messages per second.
 */
const MAX_STORED_MESSAGES = 250;

type SocketData = string | Int16Array<ArrayBuffer>;

/**
 * Keeps the newest sent messages. After a broken connection, the server reports how many messages
 * it has received, and the app sends the missing ones again.
 */
export class ResendBuffer {
  private count = 0;
  private latest: SocketData[] = [];

  add(message: SocketData): void {
    this.count += 1;
    this.latest.push(message);
    if (this.latest.length > MAX_STORED_MESSAGES) this.latest.shift();
  }

  /**
   * Returns the sent messages that have not reached the server. `receivedCount` is the number of
   * messages that the server has received. Only the last `MAX_STORED_MESSAGES` messages can be
   * returned.
   */
  getMissing(receivedCount: number): SocketData[] {
    const missingCount = Math.max(0, this.count - receivedCount);
    return missingCount > 0 ? this.latest.slice(-missingCount) : [];
  }
}
