import type { Contact } from '@/model';
import { getCachedOrContactMemoryList, getPromptMemoriesText } from '@/roles/memories';
import { AI_BEHAVIOR_CONFIG } from './behaviorConfig';

/** Returns a role's memories as text for a prompt, or '' if there are none. */
export const describeMemories = ({ cid, memories, memoryList }: Partial<Contact>): string =>
  getPromptMemoriesText({
    memories,
    memoryList: getCachedOrContactMemoryList(cid, memoryList),
    maxLength: AI_BEHAVIOR_CONFIG.MEMORY_MAX_LENGTH,
  });
