/** The simulated typing speed of roles. */
export const CHARS_PER_SECOND = 8;

// Delays between two messages of a reply, in milliseconds.
export const BASE_DELAY_MS = 800;
export const MAX_TEXT_DELAY_MS = 5000;
export const NON_TEXT_DELAY_MS = 500;

/**
 * The default number of recent messages in a role's prompts. Users can choose another number in the
 * role's settings.
 */
export const DEFAULT_MEMORY_COUNT = 10;

// The timeout and the interval for polling the result of image or voice recognition, in
// milliseconds.
export const IMAGE_POLL_MAX_TIME = 30000;
export const IMAGE_POLL_INTERVAL = 2500;

// The user can only send an image or a recording if the balance is above these values, in Pirra
// (the app's currency).
export const MIN_BALANCE_FOR_IMAGE = 1;
export const MIN_BALANCE_FOR_VOICE = 0;

/** Min interval between two nudges by the user, in milliseconds. */
export const TAP_THROTTLE_TIME = 10000;

/**
 * The number of chats that a user must open during a campaign to get a red packet (a gift of
 * money). Each opened chat counts as a "turn".
 */
export const FIXED_RED_PACKET_TURN_THRESHOLD = 1;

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
