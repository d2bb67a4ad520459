import { abortChat } from '@/core/events';
import { getGroupChatId } from '../records/changeGroup';

interface Entry {
  /** The screen that runs them. */
  owner: symbol;
  rounds: Set<AbortController>;
}

/** What runs for each group, by its id on this device. */
const registry = new Map<string, Entry>();
const running = new Set<AbortController>();

const abortAll = (rounds: Iterable<AbortController>): void =>
  [...rounds].forEach((round) => round.abort());

function abortRounds(groupId: string): void {
  const entry = registry.get(groupId);
  registry.delete(groupId);
  if (entry) abortAll(entry.rounds);
}

/**
 * Notes a round of a screen, and answers how to take it out again. The rounds that another screen
 * of the same group has begun end with it.
 */
export function registerRound(
  owner: symbol,
  round: AbortController,
  groupId: string | undefined,
): () => void {
  running.add(round);
  if (groupId === undefined) return () => void running.delete(round);
  if (registry.get(groupId)?.owner !== owner) abortRounds(groupId);
  const entry = registry.get(groupId) ?? { owner, rounds: new Set() };
  registry.set(groupId, entry);
  entry.rounds.add(round);
  return () => {
    running.delete(round);
    entry.rounds.delete(round);
    // By now it may be the entry of another screen.
    if (entry.rounds.size === 0 && registry.get(groupId) === entry) registry.delete(groupId);
  };
}

/**
 * Ends all rounds of a group whose messages are about to go. What they have stored goes too, and
 * nothing comes after it.
 */
export function cancelGroupRound(groupId: string): void {
  abortChat(getGroupChatId(groupId));
  abortRounds(groupId);
}

/** Ends every round, since none may speak in the next account. */
export function endGroupRounds(): void {
  registry.clear();
  abortAll(running);
}
