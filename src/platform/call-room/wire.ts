/**
 * What the app and the backend say to each other about a call, as JSON over a web socket at
 * `ROOM_PATH`. The user's voice goes up beside it in binary messages: one channel of 16-bit samples,
 * little-endian, 16,000 a second, 1,600 in a message, silent while the user is muted.
 *
 * Each side counts what has come after the other's first message, over all sockets of a call, and
 * says in its own first message how much that was. What is missing is sent once more.
 */
export const ROOM_PATH = '/v1/ai-conversation/room';

export type ToRoom =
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
  /** A sentence of the role has been heard to its end, or cannot be played. */
  | { type: 'played'; id: string }
  | { type: 'leave' };

export type FromRoom =
  /** The first message. */
  | { type: 'entered'; received: number }
  /** Comes every two seconds. A line that brings nothing for longer is lost. */
  | { type: 'sign' }
  /** The codes are below 0. The socket closes after it. */
  | { type: 'refused'; code: number }
  | { type: 'memberEntered'; userId: string }
  | { type: 'memberLeft'; userId: string }
  | { type: 'command'; cmdId: number; message: string }
  /** A sentence of the role: a sound file to be played after those before it. */
  | { type: 'play'; id: string; url: string }
  /** The role was interrupted: nothing that was sent goes on playing. */
  | { type: 'hush' }
  /** The server ends the visit. The socket closes after it. */
  | { type: 'closed'; reason: number };
