import type { AiJobOptions } from '@/ai';
import type { GroupMember } from '@/model';
import type { GroupContextMessage, GroupDirectorOutput } from '../director';

/** One sentence of a round, as it is handed out. */
export interface GroupRoundMessage {
  /** Counts all sentences of the round from 0, in the order in which they are said. */
  sequence: number;
  senderId: string;
  senderName: string;
  senderAvatar?: string | number;
  sentence: string;
}

export interface GroupRoundInput {
  members: GroupMember[];
  context: GroupContextMessage[];
  /** The group's conversation. */
  cid: string;
  enableMemories: boolean;
  /** Whether the round also says what to remember. */
  extractMemories?: boolean;
  /** An AI job of an earlier round whose answer has not been heard. */
  jobId?: string;
  /** The same for each try to get this round. */
  idempotencyKey?: string;
  /** Told when the backend has taken the job, and when nothing more can be learned of it. */
  onJob?: AiJobOptions['onJob'];
}

export interface GroupRoundRequest extends GroupRoundInput {
  /** The group's id on this device. Without it nobody else can end the round. */
  schedulerKey?: string;
  /** All that comes of the round is known, and what earlier ones say has been handed out. */
  onRoundReady?: (round: ReadyRound, signal: AbortSignal) => unknown;
  onSenderMessage?: (message: GroupRoundMessage) => unknown;
}

export interface ReadyRound {
  messages: GroupRoundMessage[];
  memories: GroupDirectorOutput['memories'];
}

export interface GroupRoundResult {
  status: 'completed' | 'aborted';
}
