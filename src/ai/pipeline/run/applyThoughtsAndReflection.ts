import { reportError } from '@/core/diagnostics';
import type { ParsedAiResponse } from '../../reply/replyAction';
import { processReflection } from '../effects/momentReactions';
import { processThoughts } from '../effects/thoughts';
import { markFirstAsyncTurnDone } from '../limits/firstAsyncTurn';
import { getMomentEventKey, markEventsProcessed } from '../moments/pendingMomentEvents';
import type { ReplyContext } from './replyContext';
import type { ReplyPromptOptions } from './replyPrompt';

/**
 * Applies `thoughts` (such as new memories) and `reflection` (likes and comments in the moments
 * feed). Rejects only if the reply was cancelled.
 */
export async function applyThoughtsAndReflection(
  { attempt, contact, profile }: ReplyContext,
  { isFirstAsyncTurnToday, pendingEvents }: ReplyPromptOptions,
  { thoughts, reflection }: ParsedAiResponse,
): Promise<void> {
  try {
    if (thoughts.length > 0) {
      await attempt.rejectIfCancelled(processThoughts(thoughts, contact, contact.momentFrequency));
      if (isFirstAsyncTurnToday) markFirstAsyncTurnDone(contact.id);
    }
    if (reflection.length > 0) {
      processReflection(reflection, contact.id);
      const eventKeys = pendingEvents.map((event) => getMomentEventKey(event, profile.id));
      markEventsProcessed(contact.id, eventKeys);
    }
  } catch (error) {
    attempt.throwIfCancelled();
    reportError(error, { module: 'ai', operation: 'applyThoughts' });
  }
}
