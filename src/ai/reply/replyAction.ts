/** One action as a model wrote it. Beside its type, nothing of it has been checked. */
export interface ReplyAction {
  type: string;
  [field: string]: unknown;
}

/** What a model answered with; each list may be empty. */
export interface ParsedAiResponse {
  /** Become the role's chat messages, in order. */
  messages: ReplyAction[];
  /** What the role does and keeps for itself. */
  thoughts: ReplyAction[];
  /** How the role reacts to what happened in the moments feed. */
  reflection: ReplyAction[];
}

export const isReplyAction = (value: unknown): value is ReplyAction =>
  typeof value === 'object' && value !== null && typeof (value as ReplyAction).type === 'string';
