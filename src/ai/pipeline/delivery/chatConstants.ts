/** How fast roles type. */
export const CHARS_PER_SECOND = 8;

// How long a bubble takes after the one before it, in milliseconds.
export const BASE_DELAY_MS = 800;
export const MAX_TEXT_DELAY_MS = 5000;
export const NON_TEXT_DELAY_MS = 500;

/** Recent messages that a role receives when it has no number of its own. */
export const DEFAULT_MEMORY_COUNT = 10;

// How a chat waits until a sent image or recording is understood, in milliseconds.
export const IMAGE_POLL_MAX_TIME = 30000;
export const IMAGE_POLL_INTERVAL = 2500;

// The balance has to be above these.
export const MIN_BALANCE_FOR_IMAGE = 1;
export const MIN_BALANCE_FOR_VOICE = 0;

/** Milliseconds between two taps of the user at the same role. */
export const TAP_THROTTLE_TIME = 10000;

/** Turns of the user until a role gives the red packet that a new campaign has for everybody. */
export const FIXED_RED_PACKET_TURN_THRESHOLD = 1;

/** What a user can send. */
export enum MessageType {
  Text = 'text',
  Sticker = 'sticker',
  Image = 'image',
  Transfer = 'transfer',
  Voice = 'voice',
  Tap = 'tap',
  RedPacket = 'red_packet',
  Gift = 'gift',
}
