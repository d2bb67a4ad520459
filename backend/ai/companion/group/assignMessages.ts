import { isShortAnswer } from './answerUser';
import type { GroupSituation } from './readGroupPrompt';
import type { Member } from './readMembers';
import { findTopic } from '../topics';
import { asksAboutMembers } from './tone';

/**
 * Orders the members by who should speak next: first the one whose question the user answers, then
 * those who have been silent longest.
 */
export function orderSpeakers({
  members,
  messages,
  spokenBefore,
  asker,
  patterns,
}: GroupSituation) {
  const isAnswerToAsker = isShortAnswer(messages.at(-1)?.text ?? '', patterns);
  const getPosition = (member: Member) =>
    isAnswerToAsker && member === asker
      ? -2
      : spokenBefore.findLastIndex(({ speaker }) => speaker === member) + Math.random();
  return members
    .map((member) => ({ member, position: getPosition(member) }))
    .sort((a, b) => a.position - b.position)
    .map(({ member }) => member);
}

/**
 * Assigns the messages to the members who answer them. Messages that mention members go to these,
 * and so do the ones after them. All others go to the first members of the queue.
 */
export function assignMessages(situation: GroupSituation, queue: Member[]): [Member, string[]][] {
  const { messages } = situation;
  const assigned = new Map<Member, string[]>();
  let mentionedMembers: Member[] = [];
  messages.forEach(({ text, mentioned }, index) => {
    if (mentioned.length > 0) mentionedMembers = mentioned;
    const first = messages.length === 1 ? 0 : index % 2;
    const speakers =
      mentionedMembers.length > 0
        ? mentionedMembers
        : queue.slice(first, first + countAnswers(situation, text));
    for (const speaker of speakers) {
      assigned.set(speaker, [...(assigned.get(speaker) ?? []), text]);
    }
  });
  const isNamed = (member: Member) => messages.some(({ mentioned }) => mentioned.includes(member));
  return [...assigned].sort(([a], [b]) => Number(isNamed(b)) - Number(isNamed(a)));
}

/**
 * Returns how many members answer a message: several if it asks about themselves, and sometimes two
 * if they know the topic.
 */
function countAnswers({ messages, patterns }: GroupSituation, text: string): number {
  if (messages.length > 1) return 1;
  if (asksAboutMembers(text, patterns)) return 3;
  if (isShortAnswer(text, patterns)) return Math.random() < 0.5 ? 2 : 1;
  return findTopic(text, patterns) && Math.random() < 0.6 ? 2 : 1;
}
