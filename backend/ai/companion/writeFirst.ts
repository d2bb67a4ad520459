import { turnAround } from './echo';
import { isWornOut, pick, pickNext } from './pick';
import type { Said } from './Said';
import type { Situation } from './Situation';
import { say } from './say';
import { isFact } from './topics';

/** Where all roles' openings are remembered, which stand side by side in the list of chats. */
const OPENINGS = 'openings';

/** What the role writes unasked; nothing when it has said all that there is to say. */
export function writeFirst(situation: Situation, all: Said): string[] {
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
  const opening = say(
    phrases.openers,
    { ...situation, said: `${all.read(OPENINGS)}\n${said}` },
    { memory: memory && turnAround(memory, phrases) },
  );
  all.add(OPENINGS, opening.join('\n'));
  return opening;
}
