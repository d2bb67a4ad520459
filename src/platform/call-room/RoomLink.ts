import { subscribeNetwork } from '../network';
import type { RoomParams } from './types';
import type { FromRoom, ToRoom } from './wire';

/** The backend keeps a user's place for so many milliseconds after their socket is gone. */
const PLACE_IS_KEPT = 15_000;
/** Milliseconds after which an entry without an answer is tried again. */
const ANSWER_WITHIN = 6_000;
const TRY_EVERY = 1_000;

interface LinkEvents {
  onMessage(message: FromRoom): void;
  /** The room could not be reached for as long as it keeps a place. */
  onLost(): void;
}

type Timer = ReturnType<typeof setTimeout>;

/** Keeps a user in a room, and enters again by itself when the socket is lost. */
export class RoomLink {
  private socket?: WebSocket;
  private isInside = false;
  /** Commands that wait until the user is inside. */
  private unsent: ToRoom[] = [];
  private nextStep?: Timer;
  private giveUp?: Timer;
  private readonly unsubscribe: () => void;

  constructor(
    private readonly url: string,
    private readonly params: RoomParams,
    private readonly events: LinkEvents,
  ) {
    // A socket may go on for minutes without noticing that its network has gone.
    this.unsubscribe = subscribeNetwork((connected) => {
      if (!connected) this.retry();
    });
    this.startWaiting();
    this.enter();
  }

  private startWaiting(): void {
    this.giveUp ??= setTimeout(() => {
      this.close();
      this.events.onLost();
    }, PLACE_IS_KEPT);
  }

  private enter(): void {
    const socket = new WebSocket(this.url);
    this.socket = socket;
    this.nextStep = setTimeout(() => this.retry(), ANSWER_WITHIN);
    const { sdkAppId, userId, userSig, roomId } = this.params;
    const entry: ToRoom = { type: 'enter', sdkAppId, userId, userSig, roomId };
    socket.onopen = () => socket.send(JSON.stringify(entry));
    socket.onclose = () => {
      if (this.socket === socket) this.retry();
    };
    socket.onmessage = ({ data }: { data: string }) => {
      if (this.socket !== socket) return;
      const message = JSON.parse(data) as FromRoom;
      if (message.type === 'entered') this.settle();
      this.events.onMessage(message);
    };
  }

  private settle(): void {
    this.stopTimers();
    this.isInside = true;
    const { unsent } = this;
    this.unsent = [];
    unsent.forEach((message) => this.send(message));
  }

  private retry(): void {
    this.drop();
    this.startWaiting();
    clearTimeout(this.nextStep);
    this.nextStep = setTimeout(() => this.enter(), TRY_EVERY);
  }

  /** What a dropped socket still brings reaches nobody. */
  private drop(): void {
    const { socket } = this;
    this.socket = undefined;
    this.isInside = false;
    socket?.close();
  }

  private stopTimers(): void {
    clearTimeout(this.nextStep);
    clearTimeout(this.giveUp);
    this.giveUp = undefined;
  }

  send(message: ToRoom): void {
    if (this.isInside) this.socket?.send(JSON.stringify(message));
    else this.unsent.push(message);
  }

  /** What is said while the room is out of reach is lost. */
  sendVoice(frame: Int16Array<ArrayBuffer>): void {
    if (this.isInside) this.socket?.send(frame);
  }

  /** Leaves without waiting for the network. */
  close(): void {
    if (this.isInside) this.send({ type: 'leave' });
    this.unsubscribe();
    this.stopTimers();
    this.drop();
  }
}
