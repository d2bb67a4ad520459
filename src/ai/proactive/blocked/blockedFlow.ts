import type { Contact } from '@/model';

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

/** The progress of a flow (a series of messages from a blocked role), as stored on the device. */
export interface BlockedRoleMessageProgress {
  /**
   * How many messages the app has requested from the AI in this flow. Failed requests count, too.
   */
  attempts: number;
  startedAt: number;
  /**
   * The role gives up and blocks the user after the app has requested this number of messages from
   * the AI. Failed requests count, too.
   */
  maxAttempts: number;
}

export interface BlockedFlow extends BlockedRoleMessageProgress {
  /** Aborted when the flow is cancelled or the user signs out. */
  readonly controller: AbortController;
}

/**
 * A role that reacts to being blocked or unblocked by the user. `blockAttempts` is the number of
 * messages that were already requested from the role. The role stops after `blockMaxAttempts`
 * messages.
 */
export type BlockedRoleWithMessageCount = Contact & {
  blockAttempts?: number;
  blockMaxAttempts?: number;
};

export type SendReactionToBlockFunction = (
  contact: BlockedRoleWithMessageCount,
  type: BlockedMessageType,
) => Promise<void>;

export interface NumberRange {
  min: number;
  /** The exclusive upper bound. */
  max: number;
}

// The delays below are in milliseconds. The app chooses a random delay between `min` and `max`.

/**
 * After the user has blocked a role, the role still writes to the user. This is the delay before
 * the first of these messages.
 */
export const FIRST_MESSAGE_DELAY: NumberRange = { min: 2000, max: 5000 };
/** The delay between two messages of a role that the user has blocked. */
export const RANDOM_MESSAGE_DELAY: NumberRange = { min: 20_000, max: 120_000 };
/** The delay before a role writes because the user has unblocked it. */
export const DELAY_AFTER_USER_UNBLOCKS_MS: NumberRange = { min: 1000, max: 3000 };
/** The delay before a role writes that it has unblocked the user. */
export const DELAY_AFTER_ROLE_UNBLOCKS_MS: NumberRange = { min: 2000, max: 5000 };

/**
 * How many messages a role writes after the user has blocked it. Then the role gives up. The number
 * is chosen at random from this range.
 */
export const MAX_ATTEMPTS: NumberRange = { min: 100, max: 200 };
/** The probability that a role unblocks the user, if the user has blocked the role as well. */
export const UNBLOCK_PROBABILITY = 0.2;
