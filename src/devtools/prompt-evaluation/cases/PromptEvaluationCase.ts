import type { PendingMomentEvent, PromptSticker, RoleActionKindWithDailyLimit } from '@/ai';
import type { Contact, LocalMessage, MomentItem, UserProfile } from '@/model';

interface PromptEvaluationSettings {
  /** How many of the chat's latest messages the model gets as its memory of the chat. */
  memoryCount: number;
  isAsyncTurn: boolean;
  pendingEvents?: PendingMomentEvent[];
  rateLimitedTypes: RoleActionKindWithDailyLimit[];
  isFirstAsyncTurnToday: boolean;
  extraContext?: string;
  /** The key of the AI model to test. By default, the model in the user's settings. */
  routingKey?: string;
  repeat: number;
  /** Whether to ask a model to repair a response that does not have the required format. */
  repairInvalidResponse: boolean;
}

/** A test case for an AI model: a chat situation with a role, a user and their messages. */
export interface PromptEvaluationCase {
  id: string;
  name: string;
  description?: string;
  contact: Contact;
  profile: UserProfile;
  messages: LocalMessage[];
  moments?: MomentItem[];
  stickers?: PromptSticker[];
  settings: PromptEvaluationSettings;
}
