/** Typing speed of roles. */
export const CHARS_PER_SECOND = 8;

// Delays between two messages of a reply, in milliseconds.
export const BASE_DELAY_MS = 800;
export const MAX_TEXT_DELAY_MS = 5000;
export const NON_TEXT_DELAY_MS = 500;

/** The number of recent messages that a role receives, unless its settings have another number. */
export const DEFAULT_MEMORY_COUNT = 10;

// The timeout and the interval of the polling for the recognition of an image or a recording, in
// milliseconds.
export const IMAGE_POLL_MAX_TIME = 30000;
export const IMAGE_POLL_INTERVAL = 2500;

// The user can send an image or a recording only if the balance is above these values, in Pirra
// (the app's currency).
export const MIN_BALANCE_FOR_IMAGE = 1;
export const MIN_BALANCE_FOR_VOICE = 0;

/** Min interval between two nudges by the user, in milliseconds. */
export const TAP_THROTTLE_TIME = 10000;

/**
 * The number of chats that the user has to open during a campaign before a role sends the red
 * packet that each user receives once.
 */
export const FIXED_RED_PACKET_TURN_THRESHOLD = 1;

/** Kinds of messages that a user can send. */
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
