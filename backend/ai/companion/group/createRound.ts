import type { GroupLines } from './lines';
import { pickSentences } from './pickSentences';
import type { Member } from './readMembers';

export interface Turn {
  speaker: Member;
  sentences: string[];
}

export interface GroupRound {
  turns: Turn[];
  /** Returns all that the roles have said, in this round and before. */
  getSpokenText(): string;
  /** Adds a line of the given kind, if possible one that has not been said yet. */
  say(speaker: Member, kind: keyof GroupLines, about?: Member): void;
}

export const MAX_TURNS = 6;
export const MIN_TURNS = 3;

export function createRound(before: string): GroupRound {
  const turns: Turn[] = [];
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
