/**
 * An action in a model's reply. Only `type` has been checked, so all other fields may be wrong or
 * missing.
 */
export interface RoleAction {
  type: string;
  [field: string]: unknown;
}

/** A parsed reply. Each list may be empty. */
export interface ParsedAiResponse {
  /** The role's chat messages, in order. */
  messages: RoleAction[];
  /** Actions with no immediate effect in the chat, such as storing a memory. */
  thoughts: RoleAction[];
  /** The role's reactions to moments (posts in the feed), such as likes. */
  reflection: RoleAction[];
}

export const isRoleAction = (value: unknown): value is RoleAction =>
  typeof value === 'object' && value !== null && typeof (value as RoleAction).type === 'string';
