/**
 * An action in a model's reply. Only `type` has been checked, so all other fields may be wrong or
 * missing.
 */
export interface ReplyAction {
  type: string;
  [field: string]: unknown;
}

/** A parsed reply. Each list may be empty. */
export interface ParsedAiResponse {
  /** The role's chat messages, in order. */
  messages: ReplyAction[];
  /** Actions with no immediate effect in the chat, such as storing a memory. */
  thoughts: ReplyAction[];
  /** The role's reactions to moments (posts in the feed), such as likes. */
  reflection: ReplyAction[];
}

export const isReplyAction = (value: unknown): value is ReplyAction =>
  typeof value === 'object' && value !== null && typeof (value as ReplyAction).type === 'string';
