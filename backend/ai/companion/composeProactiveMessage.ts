import { rephraseForRole } from './rephraseForRole';
import { pickFirstUnsaid, pickUnsaidLine, wereLinesSaidRecently } from './pickUnsaidLine';
import type { SpokenTexts } from './SpokenTexts';
import type { Situation } from './Situation';
import { sayLine } from './sayLine';
import { isLastingFact } from './topics';

/**
 * Storage key for the first messages of all roles. All roles share this key, so that they begin
 * with different messages. Users see these messages together in the list of chats.
 */
const ALL_OPENINGS_ID = 'openings';

/**
 * Returns the bubbles of a proactive message, or an empty array if the role has nothing new to say.
 */
export function composeProactiveMessage(situation: Situation, allSaid: SpokenTexts): string[] {
  const { system, phrases, patterns, spokenBefore, statements } = situation;
  if (system.includes('你目前被對方封鎖了')) {
    const isDone = wereLinesSaidRecently(phrases.whenBlocked, spokenBefore, spokenBefore.length);
    return isDone ? [] : pickFirstUnsaid(phrases.whenBlocked, spokenBefore).split(' | ');
  }
  if (system.includes('[对方刚刚把你移出了黑名单'))
    return sayLine(phrases.whenUnblocked, situation);
  if (system.includes('[对方把你拉黑了')) return sayLine(phrases.whenMakingUp, situation);
  const memory = pickUnsaidLine(
    statements.filter((text) => isLastingFact(text, patterns)),
    spokenBefore,
  );
  const opening = sayLine(
    phrases.openers,
    { ...situation, spokenBefore: `${allSaid.read(ALL_OPENINGS_ID)}\n${spokenBefore}` },
    { memory: memory && rephraseForRole(memory, phrases) },
  );
  allSaid.add(ALL_OPENINGS_ID, opening.join('\n'));
  return opening;
}
