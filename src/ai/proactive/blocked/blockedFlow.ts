import type { Contact } from '@/model';

/** The event that makes a role write to the user without being asked. */
export enum BlockedMessageType {
  /** The user has blocked the role. */
  AWARE = 'aware',
  /** The user has just unblocked the role. */
  UNBLOCKED = 'unblocked',
  /** The role and the user had blocked each other, and the role has now unblocked the user. */
  REACTIVE_UNBLOCK = 'reactive_unblock',
}

/** A series of messages from a role that the user has blocked. */
export interface BlockedFlow {
  /** Aborted when the series of messages is cancelled or the user signs out. */
  controller: AbortController;
  /** The number of messages that the role has written, including messages before a restart. */
  attempts: number;
  startedAt: number;
  /** The number of messages after which the role blocks the user. */
  maxAttempts: number;
}

export type BlockedFlowRecord = Omit<BlockedFlow, 'controller'>;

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
export const FIRST_MESSAGE_DELAY: NumberRange = { min: 2000, max: 5000 };
export const RANDOM_MESSAGE_DELAY: NumberRange = { min: 20_000, max: 120_000 };
export const UNBLOCK_REACTION_DELAY: NumberRange = { min: 1000, max: 3000 };
export const REACTIVE_UNBLOCK_DELAY: NumberRange = { min: 2000, max: 5000 };

/**
 * The range of `maxAttempts`, the max number of messages from a blocked role. Each series of
 * messages gets a random value.
 */
export const MAX_ATTEMPTS: NumberRange = { min: 100, max: 200 };
/** The probability that a role unblocks the user after the user has blocked the role in return. */
export const UNBLOCK_PROBABILITY = 0.2;
