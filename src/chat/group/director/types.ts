import type { AiMessage } from '@/ai';
import type { GroupMember } from '@/model';
import type { GroupMemory } from '../memories';

/** A message in the request to the model: a list of memories, or one message of the chat. */
export type GroupContextMessage = AiMessage;

/**
 * A member in a round. The model gets a short id instead of `roleId`, such as "r1" for the first
 * member in the list.
 */
export type RoundMember = Pick<GroupMember, 'roleId' | 'name'>;

/** Consecutive sentences of one member. */
export interface MemberTurn {
  speakerId: string;
  /** Contains at least one sentence. */
  sentences: string[];
}

/**
 * What the AI has written for one round. The AI is the "director" of the group: it decides which
 * members speak, and writes their messages.
 */
export interface GroupDirectorOutput {
  turns: MemberTurn[];
  /** Each `speakerId` is the `roleId` of a member. */
  memories: GroupMemory[];
}
