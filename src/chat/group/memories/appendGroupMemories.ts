import { updateGroup } from '../records/updateGroup';
import { normalizeGroupMemoryList } from './groupMemoryPrompt';

const MAX_GROUP_MEMORIES = 30;

/**
 * Adds new facts to the group's memories, which are sorted from new to old. If there are too many,
 * the oldest facts are deleted.
 */
export function appendGroupMemories(groupId: string, texts: readonly string[]): void {
  const added = normalizeGroupMemoryList(texts);
  if (added.length === 0) return;
  updateGroup(groupId, ({ memoryExtraction }) => {
    const known = memoryExtraction?.groupMemoryList ?? [];
    const list = [...new Set([...added, ...normalizeGroupMemoryList(known)])].slice(
      0,
      MAX_GROUP_MEMORIES,
    );
    const isSame = list.length === known.length && list.every((text, i) => text === known[i]);
    return isSame ? {} : { memoryExtraction: { ...memoryExtraction, groupMemoryList: list } };
  });
}
