/**
 * The WebSocket path for a call. The messages below are sent as JSON texts. The app also sends the
 * user's voice as binary messages: one channel of 16-bit samples, little-endian, 16,000 samples per
 * second and 1,600 per message. All samples are zero while the user is muted.
 *
 * After a broken connection, the app opens a new socket. Each side counts the messages that it has
 * received over all sockets of the call, except the first message of each socket. That first
 * message contains the count as `received`, and the other side then sends the missing messages
 * again.
 */
export const CALL_ROOM_PATH = '/v1/ai-conversation/room';

export type CallClientMessage =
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
  /** The app has finished playing a sentence of the role, or could not play it. */
  | { type: 'played'; id: string }
  | { type: 'leave' };

export type CallServerMessage =
  /** The first message that the server sends on each socket. */
  | { type: 'entered'; received: number }
  /**
   * A heartbeat, sent every 2 seconds. If no message arrives for several seconds, the connection is
   * broken.
   */
  | { type: 'sign' }
  /** The user cannot join the call. The code is negative. The server then closes the socket. */
  | { type: 'refused'; code: number }
  | { type: 'memberEntered'; userId: string }
  | { type: 'memberLeft'; userId: string }
  | { type: 'command'; cmdId: number; message: string }
  /** A sound file with the role's next sentence. Play it after all earlier sentences. */
  | { type: 'play'; id: string; url: string }
  /**
   * The user has interrupted the role. Stop the current sentence, and delete the following ones.
   */
  | { type: 'hush' }
  /** The server has ended the call, and then closes the socket. */
  | { type: 'closed'; reason: number };
