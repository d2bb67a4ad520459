import type { GroupLines } from './lines';
import { pickSentences } from './pickSentences';
import type { GroupMember } from './parseGroupMembers';

export interface MemberTurn {
  speaker: GroupMember;
  sentences: string[];
}

export interface GroupRound {
  turns: MemberTurn[];
  /** Returns everything that the roles have said, in this round and earlier ones. */
  getSpokenText(): string;
  /** Adds a line of the given kind, preferably one that has not been said yet. */
  say(speaker: GroupMember, kind: keyof GroupLines, about?: GroupMember): void;
}

export const MAX_TURNS_PER_ROUND = 6;
export const MIN_TURNS_PER_ROUND = 3;

export function createGroupRound(before: string): GroupRound {
  const turns: MemberTurn[] = [];
  const getSaid = () => [before, ...turns.flatMap(({ sentences }) => sentences)].join('\n');
  return {
    turns,
    getSpokenText: getSaid,
    say: (speaker, kind, about) => {
      turns.push({
        speaker,
        sentences: pickSentences(speaker.lines[kind], getSaid(), about?.name),
      });
    },
  };
}
