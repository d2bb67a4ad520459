import type { ParsedAiResponse } from '../../reply/replyAction';
import { createReplyEffects } from '../effects/replyEffects';
import { markFirstAsyncTurnDone } from '../limits/dailyLimits';
import { markEventsProcessed, toProcessedKey } from '../moments/pendingMomentEvents';
import type { ReplyRun } from './ReplyRun';
import type { ReplyTurn } from './turn';

function markEvents({ contact, input }: ReplyRun, events: ReplyTurn['pendingEvents']): void {
  if (events.length === 0) return;
  markEventsProcessed(
    contact.id,
    events.map((event) => toProcessedKey(event, input.profile.id)),
  );
}

/** Nothing is asked about likes, so that being told of them is all. Others get their place. */
export const noteReadEvents = (run: ReplyRun, { pendingEvents }: ReplyTurn): void =>
  markEvents(
    run,
    pendingEvents.filter(({ type }) => type === 'moment_like'),
  );

/** What the role does beside its messages, while these are still being shown. */
export async function thinkAndReflect(
  run: ReplyRun,
  { isFirstAsyncTurnToday, pendingEvents }: ReplyTurn,
  { thoughts, reflection }: ParsedAiResponse,
): Promise<void> {
  const { contact } = run;
  const { processThoughts, processReflection } = createReplyEffects(contact.id);
  if (thoughts.length > 0) {
    await run.during(processThoughts(thoughts, contact, contact.momentFrequency));
    if (isFirstAsyncTurnToday) markFirstAsyncTurnDone(contact.id);
  }
  if (reflection.length > 0) {
    processReflection(reflection, contact.id);
    markEvents(run, pendingEvents);
  }
}
