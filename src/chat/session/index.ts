import { addCallMemory } from './posting/addCallMemory';
import { startWritingCallMemories } from './posting/addCallSummariesToRoleMemories';

// Pass `addCallMemory` to the service that writes the roles' memories of calls. The app loads that
// service at the start, so importing `addCallMemory` there would slow down the start.
startWritingCallMemories(addCallMemory);

export type * from './types';
export { useChat } from './useChat';
