import { subscribeNetwork } from '../network';
import type { CallRoomParams } from './types';
import type { CallClientMessage, CallServerMessage } from './protocol';

/**
 * How long the user can return to the call after the connection has broken. After this time, the
 * server removes the user.
 */
const RECONNECT_TIMEOUT_MS = 15_000;
/**
 * If the server sends no message for this long, the connection counts as broken. Normally, the
 * server sends a message every 2 seconds.
 */
const SERVER_MESSAGE_TIMEOUT_MS = 6_000;
const REOPEN_DELAY_MS = 1_000;
/**
 * The maximum number of sent messages to keep in case they must be sent again. The user's voice
 * needs ten messages per second, so these messages cover more than `RECONNECT_TIMEOUT_MS`.
 */
const MAX_STORED_MESSAGES = 250;

type SocketData = string | Int16Array<ArrayBuffer>;
type Timer = ReturnType<typeof setTimeout>;

/**
 * Keeps the newest sent messages. After a broken connection, the server reports how many messages
 * it has received, and the app sends the missing ones again.
 */
class SentMessages {
  private count = 0;
  private latest: SocketData[] = [];

  add(message: SocketData): void {
    this.count += 1;
    this.latest.push(message);
    if (this.latest.length > MAX_STORED_MESSAGES) this.latest.shift();
  }

  /**
   * Returns the messages that the server has not received. `receivedCount` is the number of
   * messages that it has received.
   */
  getMissing(receivedCount: number): SocketData[] {
    const missingCount = Math.max(0, this.count - receivedCount);
    return missingCount > 0 ? this.latest.slice(-missingCount) : [];
  }
}

interface ConnectionEvents {
  onMessage(message: CallServerMessage): void;
  /**
   * The connection is broken. `since` is the time of the last message from the server, in
   * milliseconds. When the connection is back, the server sends an `entered` message.
   */
  onBroken(since: number): void;
  /** The app could not reach the server in time, and has closed the connection. */
  onLost(): void;
}

/**
 * Keeps the connection to the server during a call. If a socket breaks, opens a new one and enters
 * the call's room again. The connection is always in one of these states:
 *
 * - entering: a socket is open or opening, but `hasEntered` is false. `serverMessageTimer` and
 *   `giveUpTimer` run.
 * - entered: `hasEntered` is true. Only `serverMessageTimer` runs.
 * - broken: there is no socket. `reopenTimer` and `giveUpTimer` run.
 * - closed: there is no socket, and no timer runs.
 */
export class CallConnection {
  private socket?: WebSocket;
  private hasEntered = false;
  private readonly sentMessages = new SentMessages();
  /** How many messages the app has received, counted over all sockets of the call. */
  private receivedCount = 0;
  /** Replaces the socket if no message arrives. */
  private serverMessageTimer?: Timer;
  /** Opens the next socket after a delay. */
  private reopenTimer?: Timer;
  /** Ends the connection if no socket enters the call in time. */
  private giveUpTimer?: Timer;
  private lastMessageAt = Date.now();
  private readonly unsubscribeNetwork: () => void;

  constructor(
    private readonly url: string,
    private readonly params: CallRoomParams,
    private readonly events: ConnectionEvents,
  ) {
    // React to a lost network immediately, instead of waiting for the timeout of the socket.
    this.unsubscribeNetwork = subscribeNetwork((isConnected) => {
      if (!isConnected) this.replaceSocket();
    });
    this.startGiveUpTimer();
    this.openSocket();
  }

  private startGiveUpTimer(): void {
    const placeKeptForMs = this.lastMessageAt + RECONNECT_TIMEOUT_MS - Date.now();
    // Wait for at least one attempt to connect, even if the device has slept for longer than
    // `RECONNECT_TIMEOUT_MS`. The server may have kept the user in the call anyway.
    const timeoutMs = Math.max(SERVER_MESSAGE_TIMEOUT_MS, placeKeptForMs);
    this.giveUpTimer ??= setTimeout(() => {
      this.close();
      this.events.onLost();
    }, timeoutMs);
  }

  private openSocket(): void {
    const socket = new WebSocket(this.url);
    this.socket = socket;
    this.restartServerMessageTimer();
    const { sdkAppId, userId, userSig, roomId } = this.params;
    const received = this.receivedCount;
    const entry: CallClientMessage = { type: 'enter', sdkAppId, userId, userSig, roomId, received };
    socket.onopen = () => socket.send(JSON.stringify(entry));
    socket.onclose = () => {
      if (this.socket === socket) this.replaceSocket();
    };
    socket.onmessage = ({ data }: { data: string }) => {
      if (this.socket === socket) this.handleMessage(JSON.parse(data) as CallServerMessage);
    };
  }

  private handleMessage(message: CallServerMessage): void {
    this.lastMessageAt = Date.now();
    this.restartServerMessageTimer();
    if (message.type === 'entered') this.handleEntered(message.received);
    else this.receivedCount += 1;
    this.events.onMessage(message);
  }

  /**
   * Restarts the timeout after which a silent socket is replaced. This is necessary because a
   * connection can break without a `close` event.
   */
  private restartServerMessageTimer(): void {
    clearTimeout(this.serverMessageTimer);
    this.serverMessageTimer = setTimeout(() => this.replaceSocket(), SERVER_MESSAGE_TIMEOUT_MS);
  }

  private handleEntered(receivedByServer: number): void {
    clearTimeout(this.giveUpTimer);
    this.giveUpTimer = undefined;
    this.hasEntered = true;
    const missing = this.sentMessages.getMissing(receivedByServer);
    missing.forEach((message) => this.socket?.send(message));
  }

  /** Closes the broken socket, and opens a new one after a delay. */
  private replaceSocket(): void {
    const hadEntered = this.hasEntered;
    this.dropSocket();
    this.startGiveUpTimer();
    clearTimeout(this.serverMessageTimer);
    clearTimeout(this.reopenTimer);
    this.reopenTimer = setTimeout(() => this.openSocket(), REOPEN_DELAY_MS);
    if (hadEntered) this.events.onBroken(this.lastMessageAt);
  }

  /** Closes the socket, and ignores all its later events. */
  private dropSocket(): void {
    const { socket } = this;
    this.socket = undefined;
    this.hasEntered = false;
    socket?.close();
  }

  /**
   * Sends a message or a frame (a short piece of the user's voice). Even if the connection breaks,
   * the server gets each message exactly once, as long as at most `MAX_STORED_MESSAGES` are
   * missing.
   */
  send(message: CallClientMessage | Int16Array<ArrayBuffer>): void {
    const data = message instanceof Int16Array ? message : JSON.stringify(message);
    this.sentMessages.add(data);
    if (this.hasEntered) this.socket?.send(data);
  }

  /** Leaves the call without waiting for the network. The connection cannot be used again. */
  close(): void {
    if (this.hasEntered) this.send({ type: 'leave' });
    this.unsubscribeNetwork();
    clearTimeout(this.serverMessageTimer);
    clearTimeout(this.reopenTimer);
    clearTimeout(this.giveUpTimer);
    this.dropSocket();
  }
}
