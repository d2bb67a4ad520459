/**
 * The WebSocket path for a call. The messages below are sent as JSON texts. The app also sends the
 * user's voice as binary messages: one channel of 16-bit samples, little-endian, 16,000 samples per
 * second and 1,600 per message. While the user is muted, all samples are zero.
 *
 * If the connection breaks, the app opens a new socket. In the first message on each socket, the
 * app and the server send `received`, the number of messages that they have received during the
 * call. The other side then sends the missing messages again. These first messages are not counted.
 */
export const CALL_ROOM_PATH = '/v1/ai-conversation/room';

export type CallMessageFromApp =
  /** The first message that the app sends on each socket. */
  | {
      type: 'enter';
      sdkAppId: number;
      userId: string;
      userSig: string;
      roomId: number;
      received: number;
    }
  | { type: 'command'; cmdId: number; message: string }
  /**
   * The app has played a sentence of the role (the AI character) to the end, or could not play it.
   */
  | { type: 'played'; id: string }
  | { type: 'leave' };

export type CallMessageFromServer =
  /** The first message that the server sends on each socket. */
  | { type: 'entered'; received: number }
  /**
   * A heartbeat, sent every 2 seconds. If no message arrives for several seconds, the connection is
   * broken.
   */
  | { type: 'sign' }
  /**
   * The user cannot join the call. `code` is a negative error code. After this message, the server
   * closes the socket.
   */
  | { type: 'refused'; code: number }
  | { type: 'memberEntered'; userId: string }
  | { type: 'memberLeft'; userId: string }
  | { type: 'command'; cmdId: number; message: string }
  /**
   * A sound file with the next sentence of the role (the AI character). Play it after all earlier
   * sentences.
   */
  | { type: 'play'; id: string; url: string }
  /**
   * The user has interrupted the role (the AI character). Stop the current sentence, and delete the
   * following ones.
   */
  | { type: 'hush' }
  /** The server has ended the call. After this message, it closes the socket. */
  | { type: 'closed'; reason: number };
