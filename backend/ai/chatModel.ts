import type { ChatModel } from './chatJob';
import { createCompanion } from './companion/answer';
import { askChatServer } from './chatServer';

interface ModelOptions {
  aiUrl?: string;
  aiKey?: string;
  aiModel?: string;
}

/** A chat-completions server when one is named, else the companion that follows rules. */
export function createChatModel({ aiUrl, aiKey, aiModel }: ModelOptions): ChatModel {
  if (!aiUrl) return createCompanion();
  return { answer: (job) => askChatServer({ url: aiUrl, key: aiKey, model: aiModel }, job) };
}
