import { reportError } from '@/core/diagnostics';
import { atomStore, configAtom, isImmersiveRoleplayEnabled, updateRole } from '@/core/state';
import { aiFixJson } from '../../reply/aiFixJson';
import { extractStoryModeReplyText, parseModelReply } from '../../reply/parseModelReply';
import type { ParsedAiResponse } from '../../reply/replyAction';
import { shouldExecuteBan } from '../../reply/replyBehaviours';
import { markUserBlockedByRoleAndShowToast } from '../blocking/blockDecisions';
import { assignIdsToReplyMessages, type ActionWithMessageId } from '../delivery/replyMessageIds';
import { getVoiceGuideInfo } from '../delivery/voiceGuide';
import { processReflection } from '../effects/momentReactions';
import { updateRoleStatusAndSendAnalytics } from '../effects/replyEffects';
import { processThoughts } from '../effects/thoughts';
import { markFirstAsyncTurnDone } from '../limits/dailyLimits';
import { getMomentEventKey, markEventsProcessed } from '../moments/pendingMomentEvents';
import type { ReplyOutcome } from '../types';
import { deliverReply } from './deliverReply';
import { filterReplyAndAddImagesAndIds } from './filterReplyAndAddImagesAndIds';
import type { ReplyContext } from './replyContext';
import { EMPTY_REPLY_ERROR_TEXT, UNREADABLE_REPLY_ERROR_TEXT } from './replyFailure';
import {
  chooseReplyPromptOptions,
  getNextReplyNumber,
  requestReply,
  type ModelReply,
  type ReplyPromptOptions,
} from './requestReply';

/**
 * Requests a reply from the model, stores and shows its messages, and applies its other actions.
 * Rejects if the model fails, if the response is unusable, or if the reply was cancelled.
 */
export async function replyWithModel(context: ReplyContext): Promise<ReplyOutcome> {
  const { contact, isStoryMode } = context;
  const promptOptions = chooseReplyPromptOptions(context);
  const reply = await requestReply(context, promptOptions);
  if (!reply.text.trim()) throw new Error(EMPTY_REPLY_ERROR_TEXT);

  const isStoryModeNow = isImmersiveRoleplayEnabled(contact.id);
  if (isStoryModeNow !== isStoryMode) return { kind: 'storyModeChanged' };
  return isStoryMode
    ? addStoryModeReplyToChat(context, reply)
    : addNormalModeReplyToChat(context, promptOptions, reply);
}

/** Delivers the next part of a story as a single message. */
async function addStoryModeReplyToChat(
  context: ReplyContext,
  { text, jobId }: ModelReply,
): Promise<ReplyOutcome> {
  const content = extractStoryModeReplyText(text);
  if (!content) throw new Error(EMPTY_REPLY_ERROR_TEXT);
  await addReplyToChat(context, assignIdsToReplyMessages([{ type: 'text', content }], jobId));
  return { kind: 'replied' };
}

/**
 * Handles a reply that consists of actions: shows the role's messages, and applies all other
 * actions.
 */
async function addNormalModeReplyToChat(
  context: ReplyContext,
  promptOptions: ReplyPromptOptions,
  { text, jobId, promptedContact }: ModelReply,
): Promise<ReplyOutcome> {
  const { attempt, contact } = context;
  const parsed = await attempt.rejectIfCancelled(parseActions(context, text, promptOptions));
  if (shouldExecuteBan(parsed.messages)) {
    markUserBlockedByRoleAndShowToast(contact.id);
    return { kind: 'blockedUser' };
  }

  const actions = await filterReplyAndAddImagesAndIds(
    context,
    promptedContact,
    parsed.messages,
    jobId,
  );
  // The user has paid for the reply, so show an error instead of nothing.
  if (actions.length === 0) throw new Error(EMPTY_REPLY_ERROR_TEXT);
  const hasMessages = await addReplyToChat(context, actions);
  // Roles never react to likes, so mention each like in only one prompt. Posts and comments stay in
  // the prompts until the role has reacted to them.
  const likes = promptOptions.pendingEvents.filter(({ type }) => type === 'moment_like');
  markMomentEventsProcessed(context, likes);
  if (hasMessages) await trySaveMemoriesAndReactToMoments(context, promptOptions, parsed);
  return { kind: 'replied' };
}

async function parseActions(
  { askModel, contact }: ReplyContext,
  reply: string,
  { isAsyncTurn }: ReplyPromptOptions,
): Promise<ParsedAiResponse> {
  const parsed = await parseModelReply(reply, {
    name: contact.name,
    isAsyncTurn,
    repair: (format) => aiFixJson(reply, atomStore.get(configAtom), format, askModel),
  });
  if (!parsed) throw new Error(UNREADABLE_REPLY_ERROR_TEXT);
  return parsed;
}

/**
 * Stores and shows the role's messages, and applies its other actions. Resolves to whether the reply
 * contains any messages. If the reply was cancelled, changes nothing and rejects.
 */
async function addReplyToChat(
  context: ReplyContext,
  actions: ActionWithMessageId[],
): Promise<boolean> {
  const { attempt, contact, recentMessages, isStoryMode } = context;
  const voiceGuide = isStoryMode
    ? undefined
    : getVoiceGuideInfo(actions, getNextReplyNumber(contact.id));
  const messages = attempt.chat
    .createMessages(contact, actions, recentMessages, voiceGuide)
    .map((message) => ({ ...message, replyToUserMessageId: attempt.triggerId }));
  await deliverReply(context, messages, () => {
    // Count this reply. Use the latest stored count, because another reply may have been delivered
    // in the meantime.
    updateRole(contact.id, { interactionCount: getNextReplyNumber(contact.id) });
    updateRoleStatusAndSendAnalytics(actions, contact);
  });
  return messages.length > 0;
}

/**
 * Applies the parts of a reply that are not messages, such as new memories. Errors are only
 * reported, because the user has already received the messages. Rejects only if the reply was
 * cancelled.
 */
async function trySaveMemoriesAndReactToMoments(
  context: ReplyContext,
  promptOptions: ReplyPromptOptions,
  parsed: ParsedAiResponse,
): Promise<void> {
  try {
    await saveMemoriesAndReactToMoments(context, promptOptions, parsed);
  } catch (error) {
    context.attempt.throwIfCancelled();
    reportError(error, { module: 'ai', operation: 'applyThoughts' });
  }
}

/**
 * Processes the parts of a reply that are not messages: `thoughts`, such as new memories, and
 * `reflection`, the role's likes and comments in the moments feed. Rejects if the reply is
 * cancelled.
 */
async function saveMemoriesAndReactToMoments(
  context: ReplyContext,
  { isFirstAsyncTurnToday, pendingEvents }: ReplyPromptOptions,
  { thoughts, reflection }: ParsedAiResponse,
): Promise<void> {
  const { attempt, contact } = context;
  if (thoughts.length > 0) {
    await attempt.rejectIfCancelled(processThoughts(thoughts, contact, contact.momentFrequency));
    if (isFirstAsyncTurnToday) markFirstAsyncTurnDone(contact.id);
  }
  if (reflection.length > 0) {
    processReflection(reflection, contact.id);
    markMomentEventsProcessed(context, pendingEvents);
  }
}

/**
 * Records the user's actions in the moments feed as processed, so that later prompts do not mention
 * them.
 */
function markMomentEventsProcessed(
  { contact, input }: ReplyContext,
  events: ReplyPromptOptions['pendingEvents'],
): void {
  if (events.length === 0) return;
  markEventsProcessed(
    contact.id,
    events.map((event) => getMomentEventKey(event, input.profile.id)),
  );
}
