import { addCallMemory } from './handOvers/addCallMemory';
import { setAddCallMemory } from './handOvers/addMissingCallMemories';

// Pass `addCallMemory` to the service that writes the roles' memories of calls. The service starts
// before this file is loaded, and waits for the function.
setAddCallMemory(addCallMemory);

export type * from './types';
export { useChat } from './useChat';
