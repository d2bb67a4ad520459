import { isLastingFact } from '../topics';
import type { Turn } from './createRound';
import type { GroupSituation } from './readGroupPrompt';
import type { Member } from './readMembers';
import type { UserMessage } from './readUserMessage';

export interface GroupMemory {
  member: Member;
  text: string;
}

const MAX_MEMORIES = 3;

/**
 * Returns new facts about the user and the members who will remember them: those whom the user
 * told, or else all who speak in this reply.
 */
export function composeMemories(situation: GroupSituation, turns: Turn[]): GroupMemory[] {
  const { earlier, messages, memories, patterns } = situation;
  const speakers = [...new Set(turns.map(({ speaker }) => speaker))];
  const facts = [...earlier, ...messages]
    .filter(({ text }) => isLastingFact(text, patterns))
    .filter((message) => !memories.includes(toFact(message)))
    .reverse();
  // Give each fact to one member before any fact goes to a second one.
  return [0, 1, 2]
    .flatMap((index) =>
      facts.flatMap((fact) => {
        const member = (fact.mentioned.length > 0 ? fact.mentioned : speakers)[index];
        return member ? [{ member, text: toMemory(member, toFact(fact)) }] : [];
      }),
    )
    .slice(0, MAX_MEMORIES);
}

const toFact = ({ text }: UserMessage): string => text.replace(/\s+/g, ' ').slice(0, 200);

const toMemory = ({ phrases }: Member, fact: string): string =>
  phrases.memory.replace('{words}', () => fact);
