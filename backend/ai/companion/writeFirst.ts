import { turnAround } from './echo';
import { isWornOut, pick, pickNext } from './pick';
import type { Situation } from './Situation';
import { say } from './say';
import { isFact } from './topics';

/** What the role writes unasked; nothing when it has said all that there is to say. */
export function writeFirst(situation: Situation): string[] {
  const { system, phrases, hearing, said, told } = situation;
  if (system.includes('你目前被對方封鎖了')) {
    const isDone = isWornOut(phrases.whenBlocked, said, said.length);
    return isDone ? [] : pickNext(phrases.whenBlocked, said).split(' | ');
  }
  if (system.includes('[对方刚刚把你移出了黑名单')) return say(phrases.whenUnblocked, situation);
  if (system.includes('[对方把你拉黑了')) return say(phrases.whenMakingUp, situation);
  const memory = pick(
    told.filter((words) => isFact(words, hearing)),
    said,
  );
  return say(phrases.openers, situation, { memory: memory && turnAround(memory, phrases) });
}
