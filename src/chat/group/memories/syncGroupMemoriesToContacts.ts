import { addRoleMemory } from '@/ai';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { getContacts } from '@/core/state';
import { getCachedOrContactMemoryList, getPreferredMemoryList } from '@/roles/memories';
import type { GroupMemory } from './readMemories';

/** Maps the id of each role to the texts of its memories. */
function groupBySpeaker(memories: readonly GroupMemory[]): Map<string, Set<string>> {
  const texts = new Map<string, Set<string>>();
  for (const { speakerId, content } of memories) {
    const text = content.trim();
    if (!speakerId || !text) continue;
    const textsOfRole = texts.get(speakerId) ?? new Set();
    textsOfRole.add(text);
    texts.set(speakerId, textsOfRole);
  }
  return texts;
}

/**
 * Copies facts from a group to the memories of its roles, which also use them in their 1:1 chats.
 * Skips roles that are not on the server, because they have no memories there.
 */
export async function syncGroupMemoriesToContacts(memories: readonly GroupMemory[]): Promise<void> {
  const signal = getSessionSignal();

  async function copyToRole(roleId: string, texts: ReadonlySet<string>): Promise<void> {
    // Add the facts one after another, so that each of them gets a later time than the previous
    // one.
    for (const text of texts) {
      const role = getContacts().find(({ id }) => id === roleId);
      if (signal.aborted || !role?.cid || !role.serverId) return;
      const known = getCachedOrContactMemoryList(role.cid, getPreferredMemoryList(role));
      if (known.some(({ content }) => content.trim() === text)) continue;
      const outcome = await addRoleMemory(text, role);
      if (outcome.kind === 'failed') {
        logger.warning('[group] sync contact memory failed', roleId, outcome.error);
      }
    }
  }

  await Promise.all(
    [...groupBySpeaker(memories)].map(([roleId, texts]) => copyToRole(roleId, texts)),
  );
}
