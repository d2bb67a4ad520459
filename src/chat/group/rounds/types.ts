import type { AiJobOptions } from '@/ai';
import type { GroupMember } from '@/model';
import type { GroupContextMessage, GroupDirectorOutput } from '../director';

/** The input for a round, in which the AI writes the next messages of several members. */
export interface GroupRoundInput extends Pick<AiJobOptions, 'jobId' | 'idempotencyKey' | 'onJob'> {
  members: GroupMember[];
  context: GroupContextMessage[];
  /**
   * Id of the server's conversation. If the server does not know the group, the group's id on this
   * device.
   */
  cid: string;
  /** Whether the members use and collect memories in this group. */
  enableMemories: boolean;
  /**
   * Whether the AI also returns facts from this round for the members to remember. True by default,
   * but has no effect without `enableMemories`.
   */
  extractMemories?: boolean;
}

/** One sentence of a member, which becomes a message. */
export interface GroupRoundMessage {
  /** The position among all sentences of the round, from 0. */
  sequence: number;
  senderId: string;
  senderName: string;
  senderAvatar?: string | number;
  sentence: string;
}

export interface GeneratedGroupRound {
  messages: GroupRoundMessage[];
  memories: GroupDirectorOutput['memories'];
  /** Id of the AI job that has written the round. */
  jobId?: string;
}

export interface GroupRoundRequest extends GroupRoundInput {
  /**
   * The group's id on this device, by which the scheduler finds the rounds of a group. Without it,
   * the round is not cancelled when the group's chat is cleared.
   */
  schedulerKey?: string;
  /**
   * Called once, when the AI has written the round and all earlier rounds have ended. No message is
   * shown before the returned promise resolves.
   */
  onRoundReady?: (round: GeneratedGroupRound, signal: AbortSignal) => Promise<void> | void;
  /** Called for each message when it is time to show the message. */
  onSenderMessage?: (message: GroupRoundMessage) => Promise<void> | void;
}

export interface GroupRoundResult {
  status: 'completed' | 'aborted';
}
