import { rememberFact } from '@/ai';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { getContacts } from '@/core/state';
import { getCachedOrContactMemoryList, getPreferredMemoryList } from '@/roles/memories';
import type { GroupMemory } from './readMemories';

/** What each one should remember, every text once. */
function groupBySpeaker(memories: readonly GroupMemory[]): Map<string, Set<string>> {
  const texts = new Map<string, Set<string>>();
  for (const { speakerId, content } of memories) {
    const text = content.trim();
    if (speakerId && text) texts.set(speakerId, (texts.get(speakerId) ?? new Set()).add(text));
  }
  return texts;
}

/** Copies facts of a group into what its members remember in their own chats. */
export async function syncGroupMemoriesToContacts(memories: readonly GroupMemory[]): Promise<void> {
  const signal = getSessionSignal();

  async function tell(roleId: string, texts: ReadonlySet<string>): Promise<void> {
    // One after the other, so that their times rise.
    for (const text of texts) {
      const role = getContacts().find(({ id }) => id === roleId);
      if (signal.aborted || !role?.cid || !role.serverId) return;
      const known = getCachedOrContactMemoryList(role.cid, getPreferredMemoryList(role));
      if (known.some(({ content }) => content.trim() === text)) continue;
      const { error } = await rememberFact(text, role);
      if (error) logger.warning('[group] sync contact memory failed', roleId, error);
    }
  }

  await Promise.all([...groupBySpeaker(memories)].map(([roleId, texts]) => tell(roleId, texts)));
}
