import type { Contact } from '@/model';

/** The event that makes a role write to the user without being asked. */
export enum BlockedMessageType {
  /** The user has blocked the role, and the role is aware of this. */
  AWARE = 'aware',
  /** The user has just unblocked the role. */
  UNBLOCKED = 'unblocked',
  /** The role and the user had blocked each other, and the role has now unblocked the user. */
  REACTIVE_UNBLOCK = 'reactive_unblock',
}

/** The progress of a flow (a series of messages from a blocked role), as stored on the device. */
export interface BlockedFlowProgress {
  /**
   * The number of messages that the app has requested, including failed requests and those before a
   * restart.
   */
  attempts: number;
  startedAt: number;
  /** The value of `attempts` at which the role gives up and blocks the user. */
  maxAttempts: number;
}

export interface BlockedFlow extends BlockedFlowProgress {
  /** Aborted when the flow is cancelled or the user signs out. */
  readonly controller: AbortController;
}

/**
 * A role that writes because the user has blocked or unblocked it, with the progress of its series
 * of messages. The progress is undefined for the first message.
 */
export type BlockedContact = Contact & { blockAttempts?: number; blockMaxAttempts?: number };

export type SendBlockedMessageFunction = (
  contact: BlockedContact,
  type: BlockedMessageType,
) => Promise<void>;

export interface NumberRange {
  min: number;
  /** The exclusive upper bound. */
  max: number;
}

// Delays before a role's messages, in milliseconds. Each delay is chosen at random between `min`
// and `max`.

/** The delay before a blocked role's first message. */
export const FIRST_MESSAGE_DELAY: NumberRange = { min: 2000, max: 5000 };
/** The delay between two messages of a blocked role. */
export const RANDOM_MESSAGE_DELAY: NumberRange = { min: 20_000, max: 120_000 };
/** The delay before a role writes because the user has unblocked it. */
export const DELAY_AFTER_USER_UNBLOCKS_MS: NumberRange = { min: 1000, max: 3000 };
/** The delay before a role writes that it has unblocked the user. */
export const DELAY_AFTER_ROLE_UNBLOCKS_MS: NumberRange = { min: 2000, max: 5000 };

/** The range of `maxAttempts`. Each flow gets a random value. */
export const MAX_ATTEMPTS: NumberRange = { min: 100, max: 200 };
/** The probability that a role unblocks the user, if the user has blocked the role as well. */
export const UNBLOCK_PROBABILITY = 0.2;
