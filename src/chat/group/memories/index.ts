export { appendGroupMemories } from './appendGroupMemories';
export { buildFallbackBriefCard } from './briefCard';
export { ensureBriefCards } from './ensureBriefCards';
export { buildGroupMemoryContext, GROUP_MEMORY_CONTEXT_TITLE } from './groupMemoryPrompt';
export {
  parseMemoryXml,
  parseXmlElementsWithSpeaker,
  readXmlElementText,
  sanitizeGroupMemoryContent,
  toOneLine,
  type GroupMemory,
} from './readMemories';
export { shouldExtractGroupMemoriesThisRound } from './memoryInterval';
export { syncGroupMemoriesToContacts } from './syncGroupMemoriesToContacts';
