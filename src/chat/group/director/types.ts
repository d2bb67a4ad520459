import type { AiMessage } from '@/ai';
import type { GroupMember } from '@/model';
import type { GroupMemory } from '../memories';

/** A line of what the director reads: a memory block, or what somebody said. */
export type GroupContextMessage = AiMessage;

/** A member as a round knows it. Its place in the list is its short id in request and reply. */
export type RoundMember = Pick<GroupMember, 'roleId' | 'name'>;

/** What one member says before another one speaks. */
export interface GroupTurn {
  /** The member's `roleId`. */
  speakerId: string;
  /** Never empty. */
  sentences: string[];
}

export interface GroupDirectorOutput {
  turns: GroupTurn[];
  /** With the member's `roleId` as speaker. */
  memories: GroupMemory[];
}
