import type { LimitedActionKind, OfferedSticker, PendingMomentEvent } from '@/ai';
import type { Contact, LocalMessage, MomentItem, UserProfile } from '@/model';

interface PromptEvaluationSettings {
  /** How many of the latest messages are sent to the model. */
  memoryCount: number;
  isAsyncTurn: boolean;
  pendingEvents?: PendingMomentEvent[];
  rateLimitedTypes: LimitedActionKind[];
  isFirstAsyncTurnToday: boolean;
  extraContext?: string;
  /** Replaces the model in the user's settings. */
  routingKey?: string;
  repeat: number;
  /** Whether to let a model repair responses that contain no action. */
  repairInvalidResponse: boolean;
}

/** A chat situation for testing a model: a role, a user and their messages. */
export interface PromptEvaluationCase {
  id: string;
  name: string;
  description?: string;
  contact: Contact;
  profile: UserProfile;
  messages: LocalMessage[];
  moments?: MomentItem[];
  stickers?: OfferedSticker[];
  settings: PromptEvaluationSettings;
}
