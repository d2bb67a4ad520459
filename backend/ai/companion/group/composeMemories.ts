import { isFact } from '../topics';
import type { Turn } from './createTalk';
import type { GroupSituation } from './readGroupPrompt';
import type { Member } from './readMembers';
import type { UserMessage } from './readUserMessage';

export interface GroupMemory {
  member: Member;
  text: string;
}

const mostMemories = 3;

/** What is worth remembering, for those who were told: all who take part, or those it was for. */
export function composeMemories(situation: GroupSituation, turns: Turn[]): GroupMemory[] {
  const { earlier, messages, remembered, heard } = situation;
  const speakers = [...new Set(turns.map(({ speaker }) => speaker))];
  const facts = [...earlier, ...messages]
    .filter(({ words }) => isFact(words, heard))
    .filter((message) => !remembered.includes(toFact(message)))
    .reverse();
  // Each fact finds somebody before one of them finds a second.
  return [0, 1, 2]
    .flatMap((place) =>
      facts.flatMap((fact) => {
        const member = (fact.addressed.length > 0 ? fact.addressed : speakers)[place];
        return member ? [{ member, text: toMemory(member, toFact(fact)) }] : [];
      }),
    )
    .slice(0, mostMemories);
}

const toFact = ({ words }: UserMessage): string => words.replace(/\s+/g, ' ').slice(0, 200);

const toMemory = ({ phrases }: Member, fact: string): string =>
  phrases.memory.replace('{words}', () => fact);
