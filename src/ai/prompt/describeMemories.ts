import type { Contact } from '@/model';
import { getCachedOrContactMemoryList, getPromptMemoriesText } from '@/roles/memories';
import { AI_BEHAVIOR_CONFIG } from './behaviorConfig';

/** What a role remembers, as its prompts tell it; empty when that is nothing. */
export const describeMemories = ({ cid, memories, memoryList }: Partial<Contact>): string =>
  getPromptMemoriesText({
    memories,
    memoryList: getCachedOrContactMemoryList(cid, memoryList),
    maxLength: AI_BEHAVIOR_CONFIG.MEMORY_MAX_LENGTH,
  });
