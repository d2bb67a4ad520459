import type { AiRequestMessage } from '@/ai';
import type { GroupMember } from '@/model';
import type { GroupMemory } from '../memories';

/**
 * A message in the request to the model: either a message of the group's chat, or other
 * information, such as a list of memories.
 */
export type GroupContextMessage = AiRequestMessage;

/** Prompts contain a short id instead of `roleId`: "r1" for the first member in the list. */
export type GroupMemberIdAndName = Pick<GroupMember, 'roleId' | 'name'>;

/** Consecutive sentences of one member. */
export interface SpeakerTurn {
  speakerId: string;
  /** Contains at least one sentence. */
  sentences: string[];
}

/**
 * What the AI has written for one round. The AI is the "director" of the group: it decides which
 * members speak, and writes their messages.
 */
export interface GroupDirectorOutput {
  turns: SpeakerTurn[];
  /** In each memory, `speakerId` is the `roleId` of a member. */
  memories: GroupMemory[];
}
