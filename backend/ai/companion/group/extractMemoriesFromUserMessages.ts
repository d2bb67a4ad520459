import { isLastingFact } from '../topics';
import type { GroupReplyMessage } from './createGroupReplyBuilder';
import type { ParsedGroupPrompt } from './parseGroupPrompt';
import type { GroupMember } from './parseGroupMembers';
import type { UserMessage } from './parseUserMessage';

export interface GroupMemory {
  member: GroupMember;
  text: string;
}

const MAX_MEMORIES = 3;

/**
 * Returns new facts about the user as memories of the group's members. If the user's message
 * mentions members, they get the memory. Otherwise, the members who speak in `turns` get it.
 */
export function extractMemoriesFromUserMessages(
  prompt: ParsedGroupPrompt,
  turns: GroupReplyMessage[],
): GroupMemory[] {
  const { earlier, messages, memories, patterns } = prompt;
  const speakers = [...new Set(turns.map(({ speaker }) => speaker))];
  const facts = [...earlier, ...messages]
    .filter(({ text }) => isLastingFact(text, patterns))
    .filter((message) => !memories.includes(shortenToOneLine(message)))
    .reverse();
  // The number of memories is limited, so first add one memory per fact. Only then add memories of
  // the same facts for a second and a third member.
  return [0, 1, 2]
    .flatMap((index) =>
      facts.flatMap((fact) => {
        const member = (fact.mentioned.length > 0 ? fact.mentioned : speakers)[index];
        return member
          ? [{ member, text: formatUserFactAsMemoryText(member, shortenToOneLine(fact)) }]
          : [];
      }),
    )
    .slice(0, MAX_MEMORIES);
}

const shortenToOneLine = ({ text }: UserMessage): string => text.replace(/\s+/g, ' ').slice(0, 200);

const formatUserFactAsMemoryText = ({ phrases }: GroupMember, fact: string): string =>
  phrases.memory.replace('{words}', () => fact);
