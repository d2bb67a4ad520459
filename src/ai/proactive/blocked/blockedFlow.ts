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
export interface BlockedRoleMessageProgress {
  /**
   * How many messages the app has requested from the AI in this flow. Failed requests count, too.
   */
  attempts: number;
  startedAt: number;
  /** The number of requested messages after which the role gives up and blocks the user. */
  maxAttempts: number;
}

export interface BlockedFlow extends BlockedRoleMessageProgress {
  /** Aborted when the flow is cancelled or the user signs out. */
  readonly controller: AbortController;
}

/**
 * A role that writes because the user has blocked or unblocked it. `blockAttempts` messages were
 * requested from the role so far, and it gives up after `blockMaxAttempts`.
 */
export type RoleBlockedByUser = Contact & { blockAttempts?: number; blockMaxAttempts?: number };

export type SendReactionToBeingBlockedFunction = (
  contact: RoleBlockedByUser,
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

/**
 * After how many messages a blocked role gives up. Each flow gets a random number from this range.
 */
export const MAX_ATTEMPTS: NumberRange = { min: 100, max: 200 };
/** The probability that a role unblocks the user, if the user has blocked the role as well. */
export const UNBLOCK_PROBABILITY = 0.2;
