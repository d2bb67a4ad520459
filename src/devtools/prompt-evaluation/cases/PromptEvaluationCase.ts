import type { LimitedActionKind, OfferedSticker, PendingMomentEvent } from '@/ai';
import type { Contact, LocalMessage, MomentItem, UserProfile } from '@/model';

interface PromptEvaluationSettings {
  /** How many of the latest messages the model receives. */
  memoryCount: number;
  isAsyncTurn: boolean;
  pendingEvents?: PendingMomentEvent[];
  rateLimitedTypes: LimitedActionKind[];
  isFirstAsyncTurnToday: boolean;
  extraContext?: string;
  /** The model of this case, in place of the user's. */
  routingKey?: string;
  /** How often the case runs. */
  repeat: number;
  /** Asks a model to mend an answer without any action. */
  repairInvalidResponse: boolean;
}

/** A chat situation that a model is to answer. */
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
