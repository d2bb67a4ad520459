import { subscribeNetwork } from '../network';
import type { RoomParams } from './types';
import type { ClientMessage, ServerMessage } from './protocol';

/** How long the server keeps a user's place in the room after the socket has closed. */
const PLACE_KEPT_MS = 15_000;
/** A socket that brings no message for this long is replaced. The server sends one every 2 seconds. */
const SOCKET_TIMEOUT_MS = 6_000;
const RETRY_DELAY_MS = 1_000;
/** Enough for the 15 seconds above: the user's voice takes ten messages a second. */
const MAX_KEPT_MESSAGES = 250;

type SocketData = string | Int16Array<ArrayBuffer>;
type Timer = ReturnType<typeof setTimeout>;

/**
 * Keeps the latest sent messages. When a socket breaks, the app cannot know which of them have
 * arrived, until the server says how many it has received.
 */
class SentMessages {
  private count = 0;
  private latest: SocketData[] = [];

  add(message: SocketData): void {
    this.count += 1;
    this.latest.push(message);
    if (this.latest.length > MAX_KEPT_MESSAGES) this.latest.shift();
  }

  /** Returns the messages that the server lacks, if it has received the given number. */
  getMissing(receivedCount: number): SocketData[] {
    const missingCount = Math.max(0, this.count - receivedCount);
    return missingCount > 0 ? this.latest.slice(-missingCount) : [];
  }
}

interface ConnectionEvents {
  onMessage(message: ServerMessage): void;
  /**
   * The connection is broken. The last message came at `since`, in milliseconds. The next `entered`
   * message means that the connection is back.
   */
  onBroken(since: number): void;
  /** The server could not be reached for as long as it keeps the user's place. */
  onLost(): void;
}

/** Keeps the user in a room: opens a new socket and enters again whenever the last one breaks. */
export class RoomConnection {
  private socket?: WebSocket;
  private hasEntered = false;
  private readonly sentMessages = new SentMessages();
  /** The number of messages from the server, over all sockets. */
  private receivedCount = 0;
  /** Replaces a silent socket, or opens the next one after the retry delay. */
  private retryTimer?: Timer;
  private giveUpTimer?: Timer;
  private lastMessageAt = Date.now();
  private readonly unsubscribeNetwork: () => void;

  constructor(
    private readonly url: string,
    private readonly params: RoomParams,
    private readonly events: ConnectionEvents,
  ) {
    // The device often knows that the network is gone before the socket times out.
    this.unsubscribeNetwork = subscribeNetwork((isConnected) => {
      if (!isConnected) this.retry();
    });
    this.startGiveUpTimer();
    this.openSocket();
  }

  private startGiveUpTimer(): void {
    const placeKeptForMs = this.lastMessageAt + PLACE_KEPT_MS - Date.now();
    // After the device has slept, that time may be over. Still try once, as the server may have
    // kept the place.
    const timeoutMs = Math.max(SOCKET_TIMEOUT_MS, placeKeptForMs);
    this.giveUpTimer ??= setTimeout(() => {
      this.close();
      this.events.onLost();
    }, timeoutMs);
  }

  private openSocket(): void {
    const socket = new WebSocket(this.url);
    this.socket = socket;
    this.restartSocketTimeout();
    const { sdkAppId, userId, userSig, roomId } = this.params;
    const received = this.receivedCount;
    const entry: ClientMessage = { type: 'enter', sdkAppId, userId, userSig, roomId, received };
    socket.onopen = () => socket.send(JSON.stringify(entry));
    socket.onclose = () => {
      if (this.socket === socket) this.retry();
    };
    socket.onmessage = ({ data }: { data: string }) => {
      if (this.socket === socket) this.handleMessage(JSON.parse(data) as ServerMessage);
    };
  }

  private handleMessage(message: ServerMessage): void {
    this.lastMessageAt = Date.now();
    this.restartSocketTimeout();
    if (message.type === 'entered') this.handleEntered(message.received);
    else this.receivedCount += 1;
    this.events.onMessage(message);
  }

  /** A connection can break without a `close` event. */
  private restartSocketTimeout(): void {
    clearTimeout(this.retryTimer);
    this.retryTimer = setTimeout(() => this.retry(), SOCKET_TIMEOUT_MS);
  }

  private handleEntered(receivedByServer: number): void {
    clearTimeout(this.giveUpTimer);
    this.giveUpTimer = undefined;
    this.hasEntered = true;
    const missing = this.sentMessages.getMissing(receivedByServer);
    missing.forEach((message) => this.socket?.send(message));
  }

  private retry(): void {
    const hadEntered = this.hasEntered;
    this.dropSocket();
    this.startGiveUpTimer();
    clearTimeout(this.retryTimer);
    this.retryTimer = setTimeout(() => this.openSocket(), RETRY_DELAY_MS);
    if (hadEntered) this.events.onBroken(this.lastMessageAt);
  }

  /** Closes the socket. Its later events are ignored, because it is no longer `this.socket`. */
  private dropSocket(): void {
    const { socket } = this;
    this.socket = undefined;
    this.hasEntered = false;
    socket?.close();
  }

  /**
   * Sends a message or a frame of the user's voice. The server gets each exactly once, even if the
   * connection breaks meanwhile.
   */
  send(message: ClientMessage | Int16Array<ArrayBuffer>): void {
    const data = message instanceof Int16Array ? message : JSON.stringify(message);
    this.sentMessages.add(data);
    if (this.hasEntered) this.socket?.send(data);
  }

  /** Leaves the room for good, without waiting for the network. */
  close(): void {
    if (this.hasEntered) this.send({ type: 'leave' });
    this.unsubscribeNetwork();
    clearTimeout(this.retryTimer);
    clearTimeout(this.giveUpTimer);
    this.dropSocket();
  }
}
