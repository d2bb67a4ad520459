import type { CompletionJobOptions } from '@/ai';
import type { GroupMember } from '@/model';
import type { GroupContextMessage, GroupDirectorOutput } from '../director';

/** The input for a round: the next few messages in a group, which the AI writes for the members. */
export interface GroupRoundInput extends Pick<
  CompletionJobOptions,
  'jobId' | 'idempotencyKey' | 'onJob'
> {
  members: GroupMember[];
  context: GroupContextMessage[];
  /**
   * The id of the group's conversation on the server. If the group exists only on this device, this
   * is the group's local id.
   */
  cid: string;
  /** Whether the members use and collect memories in this group. */
  enableMemories: boolean;
  /**
   * Whether the AI also returns facts for the members to remember. True by default. Ignored if
   * `enableMemories` is false.
   */
  extractMemories?: boolean;
}

/** A sentence said by a member. Each sentence becomes a message. */
export interface GroupRoundMessage {
  /** The position among all sentences of the round, from 0. */
  sequence: number;
  senderId: string;
  senderName: string;
  senderAvatar?: string | number;
  sentence: string;
}

export interface GroupRound {
  messages: GroupRoundMessage[];
  memories: GroupDirectorOutput['memories'];
}

export interface GroupRoundRequest extends GroupRoundInput {
  /**
   * The group's id on this device. The round is cancelled when the group's chat is cleared, or when
   * another screen requests a round with the same id.
   */
  schedulerKey?: string;
  /**
   * Called once, when the AI has written the round and all earlier rounds have ended. No message is
   * shown before the returned promise resolves.
   */
  onRoundReady?: (round: GroupRound, signal: AbortSignal) => Promise<void> | void;
  /** Called for each message of the round, with pauses as if the members were typing. */
  onSenderMessage?: (message: GroupRoundMessage) => Promise<void> | void;
}

export interface GroupRoundResult {
  status: 'completed' | 'aborted';
}
