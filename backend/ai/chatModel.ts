import type { ChatModel } from './chatJob';
import { createCompanion } from './companion/completeJob';
import { askChatServer } from './chatServer';

interface ModelOptions {
  aiUrl?: string;
  aiKey?: string;
  aiModel?: string;
}

/**
 * Returns a client for a chat-completions server if `aiUrl` is set. If not, returns the rule-based
 * companion.
 */
export function createChatModel({ aiUrl, aiKey, aiModel }: ModelOptions): ChatModel {
  if (!aiUrl) return createCompanion();
  return { answer: (job) => askChatServer({ url: aiUrl, key: aiKey, model: aiModel }, job) };
}
