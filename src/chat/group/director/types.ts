import type { AiMessage } from '@/ai';
import type { GroupMember } from '@/model';
import type { GroupMemory } from '../memories';

/** A message for the model: a list of memories, or what somebody has said. */
export type GroupContextMessage = AiMessage;

/**
 * A member in a round. The position in the list determines the short id, which request and reply
 * use.
 */
export type RoundMember = Pick<GroupMember, 'roleId' | 'name'>;

/** What one member says in a row. */
export interface GroupTurn {
  speakerId: string;
  /** Never empty. */
  sentences: string[];
}

export interface GroupDirectorOutput {
  turns: GroupTurn[];
  /** Each `speakerId` is the `roleId` of a member. */
  memories: GroupMemory[];
}
