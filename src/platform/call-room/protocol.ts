/**
 * The messages between the app and the backend during a call, as JSON over a WebSocket at `ROOM_PATH`.
 * The app also sends the user's voice, in binary messages: one channel of 16-bit samples,
 * little-endian, 16,000 per second, 1,600 per message, all zero while the user is muted.
 *
 * After a lost connection, the app opens a new socket. Each side counts the messages that it has
 * received over all sockets of the call, without the first of each socket. The first message of a new
 * socket contains this count as `received`, and the other side sends the missing messages again.
 */
export const ROOM_PATH = '/v1/ai-conversation/room';

export type ClientMessage =
  /** The first message. */
  | {
      type: 'enter';
      sdkAppId: number;
      userId: string;
      userSig: string;
      roomId: number;
      received: number;
    }
  | { type: 'command'; cmdId: number; message: string }
  /** The app has played a sentence of the role to its end, or could not play it. */
  | { type: 'played'; id: string }
  | { type: 'leave' };

export type ServerMessage =
  /** The first message. */
  | { type: 'entered'; received: number }
  /** A heartbeat every 2 seconds. If messages stop for several seconds, the connection is lost. */
  | { type: 'sign' }
  /** The user may not enter. The code is negative. The server then closes the socket. */
  | { type: 'refused'; code: number }
  | { type: 'memberEntered'; userId: string }
  | { type: 'memberLeft'; userId: string }
  | { type: 'command'; cmdId: number; message: string }
  /** A sound file with the role's next sentence, to be played after the previous ones. */
  | { type: 'play'; id: string; url: string }
  /** The user has interrupted the role: stop the current sentence and drop the others. */
  | { type: 'hush' }
  /** The server ends the call and then closes the socket. */
  | { type: 'closed'; reason: number };
