import { rephraseFromRolePointOfView } from './rephraseFromRolePointOfView';
import { pickFirstUnusedLine, pickUnusedLine, wereAllLinesSaidRecently } from './pickUnusedLine';
import type { RoleMessageHistory } from './RoleMessageHistory';
import type { ParsedPrompt } from './ParsedPrompt';
import { pickPreparedReplyMessages } from './pickPreparedReplyMessages';
import { isLastingFact } from './topics';

/**
 * Key under which the first messages of all roles are stored together. Each role avoids the
 * messages that other roles have already used, because the user sees them side by side in the list
 * of chats.
 */
const OPENING_MESSAGES_HISTORY_KEY = 'openings';

/**
 * Returns the bubbles of a proactive message, or an empty array if the role has nothing new to say.
 */
export function composeProactiveMessage(
  prompt: ParsedPrompt,
  roleMessageHistory: RoleMessageHistory,
): string[] {
  const { system, phrases, patterns, spokenBefore, statements } = prompt;
  if (system.includes('你目前被對方封鎖了')) {
    const isDone = wereAllLinesSaidRecently(phrases.whenBlocked, spokenBefore, spokenBefore.length);
    return isDone ? [] : pickFirstUnusedLine(phrases.whenBlocked, spokenBefore).split(' | ');
  }
  if (system.includes('[对方刚刚把你移出了黑名单'))
    return pickPreparedReplyMessages(phrases.whenUnblocked, prompt);
  if (system.includes('[对方把你拉黑了'))
    return pickPreparedReplyMessages(phrases.whenMakingUp, prompt);
  const memory = pickUnusedLine(
    statements.filter((text) => isLastingFact(text, patterns)),
    spokenBefore,
  );
  const opening = pickPreparedReplyMessages(
    phrases.openers,
    {
      ...prompt,
      spokenBefore: `${roleMessageHistory.read(OPENING_MESSAGES_HISTORY_KEY)}\n${spokenBefore}`,
    },
    { memory: memory && rephraseFromRolePointOfView(memory, phrases) },
  );
  roleMessageHistory.add(OPENING_MESSAGES_HISTORY_KEY, opening.join('\n'));
  return opening;
}
