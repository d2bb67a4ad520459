import { addRoleMemory } from '@/ai';
import { getSessionSignal } from '@/core/events';
import { getContacts } from '@/core/state';
import { getRoleMemories } from '@/roles/memorySync';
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
 * Copies new facts from a group to the memories of its roles, which also use them in their 1:1
 * chats. Skips roles that are not on the server, because they have no memories there.
 */
export async function syncGroupMemoriesToContacts(
  newMemories: readonly GroupMemory[],
): Promise<void> {
  const signal = getSessionSignal();

  async function copyToRole(roleId: string, texts: ReadonlySet<string>): Promise<void> {
    // Add the facts one after another, so that each of them gets a later time than the previous
    // one.
    for (const text of texts) {
      const role = getContacts().find(({ id }) => id === roleId);
      if (signal.aborted || !role?.cid || !role.serverId) return;
      if (getRoleMemories(role).some(({ content }) => content.trim() === text)) continue;
      await addRoleMemory(text, roleId);
    }
  }

  await Promise.all(
    [...groupBySpeaker(newMemories)].map(([roleId, texts]) => copyToRole(roleId, texts)),
  );
}
