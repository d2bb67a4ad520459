import { subscribeToConnectionChanges } from '../network';
import type { CallMessageFromApp, CallMessageFromServer } from './protocol';
import { ResendBuffer } from './ResendBuffer';
import type { CallRoomParams } from './types';

/**
 * How long the app has to reconnect to the call after the connection has broken. After this time,
 * the server ends the call.
 */
const RECONNECT_TIMEOUT_MS = 15_000;
/**
 * If the server sends no message for this long, the connection counts as broken. Normally, the
 * server sends a message every 2 seconds.
 */
const SERVER_MESSAGE_TIMEOUT_MS = 6_000;
const REOPEN_DELAY_MS = 1_000;

type Timer = ReturnType<typeof setTimeout>;

interface ConnectionEvents {
  onMessage(message: CallMessageFromServer): void;
  /**
   * Called when the connection breaks, before the app tries to reconnect. `since` is the time of
   * the last message from the server, measured with `performance.now()`.
   */
  onBroken(since: number): void;
  /** The connection has ended for good, because the server could not be reached in time. */
  onLost(): void;
}

/** A "broken" connection gets a new socket. A "closed" connection has ended for good. */
type ConnectionState = 'entering' | 'entered' | 'broken' | 'closed';

/**
 * Keeps the connection to the server during a call. If a socket breaks, opens a new one and enters
 * the call's room again.
 */
export class ReconnectingCallSocket {
  private state: ConnectionState = 'broken';
  /** Undefined in the states "broken" and "closed". */
  private socket?: WebSocket;
  private readonly sentMessages = new ResendBuffer();
  /**
   * How many messages the app has received during the call, except `entered` messages, which only
   * confirm a connection. After a reconnect, the server uses this number to repeat the lost
   * messages.
   */
  private receivedCount = 0;
  /** Replaces the socket if the server sends nothing for too long. */
  private messageTimeout?: Timer;
  /** Opens the next socket after a lost connection. */
  private reopenTimer?: Timer;
  /**
   * Ends the connection if no attempt to connect succeeds in time. Undefined while the app is
   * connected to the call.
   */
  private giveUpTimer?: Timer;
  /**
   * When the last message arrived, by `performance.now()`. Unlike `Date.now()`, this value is still
   * correct after the user has changed the device's clock.
   */
  private lastMessageAt = performance.now();
  private unsubscribeNetwork?: () => void;

  constructor(
    private readonly url: string,
    private readonly params: CallRoomParams,
    private readonly events: ConnectionEvents,
  ) {}

  /** Opens the first socket. Call this only once. */
  open(): void {
    // React to a lost network immediately, instead of waiting for the timeout of the socket.
    this.unsubscribeNetwork = subscribeToConnectionChanges((isConnected) => {
      if (!isConnected) this.replaceSocket();
    });
    this.startGiveUpTimer();
    this.openSocket();
  }

  private startGiveUpTimer(): void {
    if (this.giveUpTimer !== undefined) return;
    const placeKeptForMs = this.lastMessageAt + RECONNECT_TIMEOUT_MS - performance.now();
    // If the device was asleep, `RECONNECT_TIMEOUT_MS` may already have elapsed. Allow enough time
    // for one attempt anyway, because the server may have kept the user in the call.
    const timeoutMs = Math.max(SERVER_MESSAGE_TIMEOUT_MS, placeKeptForMs);
    this.giveUpTimer = setTimeout(() => {
      this.close();
      this.events.onLost();
    }, timeoutMs);
  }

  private openSocket(): void {
    const socket = new WebSocket(this.url);
    this.socket = socket;
    this.state = 'entering';
    this.restartMessageTimeout();
    const { sdkAppId, userId, userSig, roomId } = this.params;
    const received = this.receivedCount;
    const entry: CallMessageFromApp = {
      type: 'enter',
      sdkAppId,
      userId,
      userSig,
      roomId,
      received,
    };
    // Do not use `this.send` here. It counts the sent messages to find lost ones, but the server
    // does not count `entry`.
    socket.onopen = () => socket.send(JSON.stringify(entry));
    socket.onclose = () => this.replaceSocket();
    socket.onmessage = ({ data }: { data: string }) =>
      this.handleMessage(JSON.parse(data) as CallMessageFromServer);
  }

  private handleMessage(message: CallMessageFromServer): void {
    this.lastMessageAt = performance.now();
    this.restartMessageTimeout();
    if (message.type === 'entered') this.handleEntered(message.received);
    else this.receivedCount += 1;
    this.events.onMessage(message);
  }

  /**
   * Restarts the timeout after which a silent socket is replaced. This is necessary because a
   * connection can break without a `close` event.
   */
  private restartMessageTimeout(): void {
    clearTimeout(this.messageTimeout);
    this.messageTimeout = setTimeout(() => this.replaceSocket(), SERVER_MESSAGE_TIMEOUT_MS);
  }

  private handleEntered(receivedByServer: number): void {
    this.state = 'entered';
    clearTimeout(this.giveUpTimer);
    this.giveUpTimer = undefined;
    const missing = this.sentMessages.getMissing(receivedByServer);
    missing.forEach((message) => this.socket?.send(message));
  }

  /** Closes the broken socket, and opens a new one after a delay. */
  private replaceSocket(): void {
    const hadEntered = this.state === 'entered';
    this.dropSocket('broken');
    this.startGiveUpTimer();
    this.reopenTimer = setTimeout(() => this.openSocket(), REOPEN_DELAY_MS);
    if (hadEntered) this.events.onBroken(this.lastMessageAt);
  }

  /** Closes the socket, ignores its later events, and cancels the timers that would replace it. */
  private dropSocket(nextState: 'broken' | 'closed'): void {
    const { socket } = this;
    this.socket = undefined;
    this.state = nextState;
    clearTimeout(this.messageTimeout);
    clearTimeout(this.reopenTimer);
    if (!socket) return;
    socket.onopen = null;
    socket.onclose = null;
    socket.onmessage = null;
    socket.close();
  }

  /**
   * Sends a message or a short piece of the user's voice. After a reconnect, messages that the
   * server has missed are sent again.
   */
  send(message: CallMessageFromApp | Int16Array<ArrayBuffer>): void {
    const data = message instanceof Int16Array ? message : JSON.stringify(message);
    this.sentMessages.add(data);
    if (this.state === 'entered') this.socket?.send(data);
  }

  /** Leaves the call without waiting for the network. The connection cannot be used again. */
  close(): void {
    if (this.state === 'entered') this.send({ type: 'leave' });
    this.unsubscribeNetwork?.();
    clearTimeout(this.giveUpTimer);
    this.dropSocket('closed');
  }
}
