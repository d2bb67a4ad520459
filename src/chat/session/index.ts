import { addCallMemory } from './posting/addCallMemory';
import { startWritingCallMemories } from './posting/addCallSummariesToRoleMemories';

// If the service that writes the roles' memories of calls imported `addCallMemory` itself, the app
// would start more slowly.
startWritingCallMemories(addCallMemory);

export type * from './types';
export { useChat } from './useChat';
