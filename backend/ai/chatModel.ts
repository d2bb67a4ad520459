import type { ChatModel } from './chatJob';
import { createRuleBasedModel } from './companion/createRuleBasedModel';
import { askModelServer } from './modelServer';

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
  if (!aiUrl) return createRuleBasedModel();
  return { answer: (job) => askModelServer({ url: aiUrl, key: aiKey, model: aiModel }, job) };
}
