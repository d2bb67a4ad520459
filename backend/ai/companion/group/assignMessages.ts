import { isShortAnswer } from './answerUser';
import type { GroupSituation } from './readGroupPrompt';
import type { Member } from './readMembers';
import { findTopic } from '../topics';
import { isPersonal } from './tone';

/** Who has asked what the user answers comes first, then those who have been silent longest. */
export function orderSpeakers({ members, messages, spoken, asker, heard }: GroupSituation) {
  const isAnswered = isShortAnswer(messages.at(-1)?.words ?? '', heard);
  const rate = (member: Member) =>
    isAnswered && member === asker
      ? -2
      : spoken.findLastIndex(({ speaker }) => speaker === member) + Math.random();
  return members
    .map((member) => ({ member, place: rate(member) }))
    .sort((a, b) => a.place - b.place)
    .map(({ member }) => member);
}

/**
 * Who answers what, those first whom the user has named. What names nobody goes on to those who
 * were named before it, or is shared by the ones who are next.
 */
export function assignMessages(situation: GroupSituation, queue: Member[]): [Member, string[]][] {
  const { messages } = situation;
  const tasks = new Map<Member, string[]>();
  let named: Member[] = [];
  messages.forEach(({ words, addressed }, at) => {
    if (addressed.length > 0) named = addressed;
    const next = messages.length === 1 ? 0 : at % 2;
    const speakers =
      named.length > 0 ? named : queue.slice(next, next + countAnswers(situation, words));
    for (const speaker of speakers) tasks.set(speaker, [...(tasks.get(speaker) ?? []), words]);
  });
  const isNamed = (member: Member) => messages.some(({ addressed }) => addressed.includes(member));
  return [...tasks].sort(([a], [b]) => Number(isNamed(b)) - Number(isNamed(a)));
}

/** A question to all gets several answers, and what all know something about sometimes two. */
function countAnswers({ messages, heard }: GroupSituation, words: string): number {
  if (messages.length > 1) return 1;
  if (isPersonal(words, heard)) return 3;
  if (isShortAnswer(words, heard)) return Math.random() < 0.5 ? 2 : 1;
  return findTopic(words, heard) && Math.random() < 0.6 ? 2 : 1;
}
