import { addCallMemory } from './posting/addCallMemory';
import { setCallMemoryWriter } from './posting/addMissingCallMemories';

// Pass `addCallMemory` to the service that writes the roles' memories of calls. The service starts
// before this file is loaded, and waits for the function.
setCallMemoryWriter(addCallMemory);

export type * from './types';
export { useChat } from './useChat';
