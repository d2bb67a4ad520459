import type { AiJobOptions } from '@/ai';
import type { GroupMember } from '@/model';
import type { GroupContextMessage, GroupDirectorOutput } from '../director';

/** What the AI needs to write a round: the next few messages of several members. */
export interface GroupRoundInput extends Pick<AiJobOptions, 'jobId' | 'idempotencyKey' | 'onJob'> {
  members: GroupMember[];
  context: GroupContextMessage[];
  /** The server's conversation, or the group's local id if the server does not know the group. */
  cid: string;
  /** Whether the members remember what is said in the group. */
  enableMemories: boolean;
  /** Whether the AI also writes down what the members should remember of this round. */
  extractMemories?: boolean;
}

/** One sentence that a member says. Each becomes a message. */
export interface GroupRoundMessage {
  /** The position among all sentences of the round, from 0. */
  sequence: number;
  senderId: string;
  senderName: string;
  senderAvatar?: string | number;
  sentence: string;
}

export interface ReadyRound {
  messages: GroupRoundMessage[];
  memories: GroupDirectorOutput['memories'];
  /** The AI job that has written the round. */
  jobId?: string;
}

export interface GroupRoundRequest extends GroupRoundInput {
  /** The group's id on this device. Without it, `cancelGroupRound` cannot cancel the round. */
  schedulerKey?: string;
  /** Called once, when all earlier rounds have ended. The first message waits for the result. */
  onRoundReady?: (round: ReadyRound, signal: AbortSignal) => Promise<void> | void;
  /** Called for each message when it should appear. */
  onSenderMessage?: (message: GroupRoundMessage) => Promise<void> | void;
}

export interface GroupRoundResult {
  status: 'completed' | 'aborted';
}
