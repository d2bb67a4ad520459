import type { GroupLines } from './lines';
import { pickLine } from './pickLine';
import type { Member } from './readMembers';

export interface Turn {
  speaker: Member;
  sentences: string[];
}

export interface Talk {
  turns: Turn[];
  /** All that the roles have said, in this talk and before. */
  getSaid(): string;
  /** Says a line of this kind that is new, if possible. */
  say(speaker: Member, kind: keyof GroupLines, about?: Member): void;
}

export const MOST_TURNS = 6;
export const FEWEST_TURNS = 3;

export function createTalk(before: string): Talk {
  const turns: Turn[] = [];
  const getSaid = () => [before, ...turns.flatMap(({ sentences }) => sentences)].join('\n');
  return {
    turns,
    getSaid,
    say: (speaker, kind, about) => {
      turns.push({ speaker, sentences: pickLine(speaker.lines[kind], getSaid(), about?.name) });
    },
  };
}
