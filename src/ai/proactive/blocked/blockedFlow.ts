import type { Contact } from '@/model';

/*
 * After the user has blocked a role, the role still writes a series of messages, called a "flow".
 * Then it gives up and blocks the user, too.
 */

/**
 * Why a role writes to the user without being asked: because of a block, or because a block has
 * ended.
 */
export enum BlockedMessageType {
  /** The user has blocked the role, and the role is aware of this. */
  AWARE = 'aware',
  /** The user has just unblocked the role. */
  UNBLOCKED = 'unblocked',
  /** The role and the user had blocked each other, and the role has now unblocked the user. */
  REACTIVE_UNBLOCK = 'reactive_unblock',
}

/** The stored progress of a flow. */
export interface BlockedFlowProgress {
  /** How many messages the app has requested from the AI, including failed requests. */
  attempts: number;
  startedAt: number;
  /**
   * The number of requests to the AI, including failed requests, after which the role stops writing
   * and blocks the user.
   */
  maxAttempts: number;
}

export interface BlockedFlow extends BlockedFlowProgress {
  /** Aborted when the flow is cancelled or the user signs out. */
  readonly controller: AbortController;
}

/**
 * A role that writes because the user has blocked or unblocked it. `blockAttempts` and
 * `blockMaxAttempts` affect the tone of the next message. Both are undefined for the first message
 * about a block, and for messages about the end of a block.
 */
export type BlockedRoleWithMessageCount = Contact & {
  blockAttempts?: number;
  blockMaxAttempts?: number;
};

export type SendReactionToBlockFunction = (
  contact: BlockedRoleWithMessageCount,
  type: BlockedMessageType,
) => Promise<void>;

/** A range from which the app chooses a random integer. */
export interface NumberRange {
  min: number;
  /** The exclusive upper bound. */
  max: number;
}

/** How many messages a blocked role tries to send before it gives up and blocks the user, too. */
export const MAX_ATTEMPTS: NumberRange = { min: 100, max: 200 };

/**
 * When the user blocks a role that has already blocked the user, the role unblocks the user with
 * this probability.
 */
export const UNBLOCK_PROBABILITY = 0.2;

// The delays, in milliseconds, before a role writes about a block or about the end of a block.

export const FIRST_MESSAGE_DELAY: NumberRange = { min: 2000, max: 5000 };
/** The delay between two messages of a blocked role. */
export const RANDOM_MESSAGE_DELAY: NumberRange = { min: 20_000, max: 120_000 };
export const DELAY_AFTER_USER_UNBLOCKS_ROLE_MS: NumberRange = { min: 1000, max: 3000 };
export const DELAY_AFTER_ROLE_UNBLOCKS_USER_MS: NumberRange = { min: 2000, max: 5000 };
