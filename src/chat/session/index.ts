import { addCallMemory } from './posting/addCallMemory';
import { setVoiceCallMemoryWriter } from './posting/addCallSummariesToRoleMemories';

// Pass this function to the service that writes the roles' memories of calls. If the service
// imported the function itself, the app would start more slowly.
setVoiceCallMemoryWriter(addCallMemory);

export type * from './types';
export { useChat } from './useChat';
