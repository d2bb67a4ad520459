import type { Contact } from '@/model';

/** Why a role is asked for a message. */
export enum BlockedMessageType {
  /** The user has blocked the role, and it knows. */
  AWARE = 'aware',
  /** The user has just lifted the block. */
  UNBLOCKED = 'unblocked',
  /** The user has blocked a role that blocked the user, and the role now lifts its own block. */
  REACTIVE_UNBLOCK = 'reactive_unblock',
}

/** A role that goes on writing to the user who has blocked it. */
export interface BlockedFlow {
  /** Ends the flow's waits. */
  controller: AbortController;
  /** Messages sent so far, also by an earlier run of the app. */
  attempts: number;
  startedAt: number;
  /** After so many messages the role blocks the user. */
  maxAttempts: number;
}

export type BlockedFlowRecord = Omit<BlockedFlow, 'controller'>;

/** A role as the manager asks for its messages: with how far its flow is, after the first one. */
export type BlockedContact = Contact & { blockAttempts?: number; blockMaxAttempts?: number };

export type SendBlockedMessage = (
  contact: BlockedContact,
  type: BlockedMessageType,
) => Promise<void>;

export interface Range {
  min: number;
  /** Is never reached. */
  max: number;
}

// Milliseconds.
export const FIRST_MESSAGE_DELAY: Range = { min: 2000, max: 5000 };
export const RANDOM_MESSAGE_DELAY: Range = { min: 20_000, max: 120_000 };
export const UNBLOCK_REACTION_DELAY: Range = { min: 1000, max: 3000 };
export const REACTIVE_UNBLOCK_DELAY: Range = { min: 2000, max: 5000 };

export const MAX_ATTEMPTS: Range = { min: 100, max: 200 };
/** How likely a role lifts its own block when the user blocks it too. */
export const UNBLOCK_PROBABILITY = 0.2;
