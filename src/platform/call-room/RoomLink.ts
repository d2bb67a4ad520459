import { subscribeNetwork } from '../network';
import { Outbox } from './Outbox';
import type { RoomParams } from './types';
import type { FromRoom, ToRoom } from './wire';

/** The backend keeps a user's place for so many milliseconds after their socket is gone. */
const PLACE_IS_KEPT = 15_000;
/** Milliseconds without any message after which the socket is given up for a new one. */
const ANSWER_WITHIN = 6_000;
const TRY_EVERY = 1_000;

interface LinkEvents {
  onMessage(message: FromRoom): void;
  /** The room is out of reach, and has said nothing since that time. Another `entered` ends it. */
  onBroken(since: number): void;
  /** The room could not be reached for as long as it keeps a place. */
  onLost(): void;
}

type Timer = ReturnType<typeof setTimeout>;

/** Keeps a user in a room, and enters again by itself when the socket is lost. */
export class RoomLink {
  private socket?: WebSocket;
  private isInside = false;
  private readonly outbox = new Outbox<string | Int16Array<ArrayBuffer>>();
  /** How much has come from the room, over all sockets. */
  private received = 0;
  private nextStep?: Timer;
  private giveUp?: Timer;
  private lastSignAt = Date.now();
  private readonly unsubscribe: () => void;

  constructor(
    private readonly url: string,
    private readonly params: RoomParams,
    private readonly events: LinkEvents,
  ) {
    // Whoever knows sooner need not wait for a sign.
    this.unsubscribe = subscribeNetwork((connected) => {
      if (!connected) this.retry();
    });
    this.startWaiting();
    this.enter();
  }

  private startWaiting(): void {
    const isKeptFor = this.lastSignAt + PLACE_IS_KEPT - Date.now();
    // A device that has slept may have no time left, but the room may know better.
    const patience = Math.max(ANSWER_WITHIN, isKeptFor);
    this.giveUp ??= setTimeout(() => {
      this.close();
      this.events.onLost();
    }, patience);
  }

  private enter(): void {
    const socket = new WebSocket(this.url);
    this.socket = socket;
    this.expectSign();
    const { sdkAppId, userId, userSig, roomId } = this.params;
    const { received } = this;
    const entry: ToRoom = { type: 'enter', sdkAppId, userId, userSig, roomId, received };
    socket.onopen = () => socket.send(JSON.stringify(entry));
    socket.onclose = () => {
      if (this.socket === socket) this.retry();
    };
    socket.onmessage = ({ data }: { data: string }) => {
      if (this.socket !== socket) return;
      this.lastSignAt = Date.now();
      this.expectSign();
      const message = JSON.parse(data) as FromRoom;
      if (message.type === 'entered') this.settle(message.received);
      else this.received += 1;
      this.events.onMessage(message);
    };
  }

  /** A line may die without a word. The room gives a sign every two seconds. */
  private expectSign(): void {
    clearTimeout(this.nextStep);
    this.nextStep = setTimeout(() => this.retry(), ANSWER_WITHIN);
  }

  private settle(received: number): void {
    clearTimeout(this.giveUp);
    this.giveUp = undefined;
    this.isInside = true;
    this.outbox.getMissing(received).forEach((message) => this.socket?.send(message));
  }

  private retry(): void {
    const wasInside = this.isInside;
    this.drop();
    this.startWaiting();
    clearTimeout(this.nextStep);
    this.nextStep = setTimeout(() => this.enter(), TRY_EVERY);
    if (wasInside) this.events.onBroken(this.lastSignAt);
  }

  /** What a dropped socket still brings reaches nobody. */
  private drop(): void {
    const { socket } = this;
    this.socket = undefined;
    this.isInside = false;
    socket?.close();
  }

  /** Takes a message, or a piece of the user's voice. The room gets it once, also after a break. */
  send(message: ToRoom | Int16Array<ArrayBuffer>): void {
    const data = message instanceof Int16Array ? message : JSON.stringify(message);
    this.outbox.add(data);
    if (this.isInside) this.socket?.send(data);
  }

  /** Leaves without waiting for the network. */
  close(): void {
    if (this.isInside) this.send({ type: 'leave' });
    this.unsubscribe();
    clearTimeout(this.nextStep);
    clearTimeout(this.giveUp);
    this.drop();
  }
}
