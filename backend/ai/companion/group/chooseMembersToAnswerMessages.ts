import { isUninformativeAnswer } from './composeMemberAnswerToUser';
import type { ParsedGroupPrompt } from './parseGroupPrompt';
import type { GroupMember } from './parseGroupMembers';
import { findTopic } from '../topics';
import { isQuestionAboutGroupMembers } from './tone';

/**
 * Sorts the members by who should speak next: first the member whose question the user is
 * answering, then the members who have been silent longest.
 */
export function getSpeakingOrder({
  members,
  messages,
  spokenBefore,
  memberWhoAskedUser,
  patterns,
}: ParsedGroupPrompt) {
  const isAnswerToAsker = isUninformativeAnswer(messages.at(-1)?.text ?? '', patterns);
  const getPosition = (member: GroupMember) =>
    isAnswerToAsker && member === memberWhoAskedUser
      ? -2
      : spokenBefore.findLastIndex(({ speaker }) => speaker === member) + Math.random();
  return members
    .map((member) => ({ member, position: getPosition(member) }))
    .sort((a, b) => a.position - b.position)
    .map(({ member }) => member);
}

/**
 * Assigns each message to the members who answer it. Members whom the user has mentioned also
 * answer all further messages, until the user mentions other members.
 */
export function chooseMembersToAnswerMessages(
  prompt: ParsedGroupPrompt,
  speakingOrder: GroupMember[],
): [GroupMember, string[]][] {
  const { messages } = prompt;
  const assigned = new Map<GroupMember, string[]>();
  let mentionedMembers: GroupMember[] = [];
  messages.forEach(({ text, mentioned }, index) => {
    if (mentioned.length > 0) mentionedMembers = mentioned;
    const first = messages.length === 1 ? 0 : index % 2;
    const speakers =
      mentionedMembers.length > 0
        ? mentionedMembers
        : speakingOrder.slice(first, first + getAnswerCount(prompt, text));
    for (const speaker of speakers) {
      assigned.set(speaker, [...(assigned.get(speaker) ?? []), text]);
    }
  });
  const isNamed = (member: GroupMember) =>
    messages.some(({ mentioned }) => mentioned.includes(member));
  return [...assigned].sort(([a], [b]) => Number(isNamed(b)) - Number(isNamed(a)));
}

/**
 * Returns how many members respond to a message: three if the user asks about the members, and one
 * or two in other cases. If there are several messages, one member responds to each.
 */
function getAnswerCount({ messages, patterns }: ParsedGroupPrompt, text: string): number {
  if (messages.length > 1) return 1;
  if (isQuestionAboutGroupMembers(text, patterns)) return 3;
  if (isUninformativeAnswer(text, patterns)) return Math.random() < 0.5 ? 2 : 1;
  return findTopic(text, patterns) && Math.random() < 0.6 ? 2 : 1;
}
