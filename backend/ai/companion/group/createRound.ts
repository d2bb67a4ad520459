import type { GroupLines } from './lines';
import { pickSentences } from './pickSentences';
import type { GroupMember } from './readMembers';

export interface GroupTurn {
  speaker: GroupMember;
  sentences: string[];
}

export interface GroupRound {
  turns: GroupTurn[];
  /** Returns everything that the roles have said, in this round and earlier ones. */
  getSpokenText(): string;
  /** Adds a line of the given kind, preferably one that has not been said yet. */
  say(speaker: GroupMember, kind: keyof GroupLines, about?: GroupMember): void;
}

export const MAX_TURNS = 6;
export const MIN_TURNS = 3;

export function createRound(before: string): GroupRound {
  const turns: GroupTurn[] = [];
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
