import { isImmersiveRoleplayEnabled } from '@/core/state';
import { syncRecalledCountFromHistory } from '../limits/dailyLimits';
import type { ReplyOutcome } from '../types';
import { addReplyToChat, addStoryToChat } from './addReplyToChat';
import type { ReplyContext } from './replyContext';
import { EMPTY_REPLY_ERROR_TEXT } from './replyFailure';
import { buildReplyPrompt, chooseReplyPromptOptions } from './replyPrompt';
import { requestReply } from './requestReply';

/**
 * Requests a reply from the model, stores and shows its messages, and applies its other actions.
 * Rejects if the model fails, if the response is unusable, or if the reply was cancelled.
 */
export async function replyWithModel(context: ReplyContext): Promise<ReplyOutcome> {
  const { contact, isStoryMode, recentMessages } = context;
  // First update how many messages the role has recalled today, because the user may have chatted
  // on another device. The prompt offers a recall only below the daily limit.
  syncRecalledCountFromHistory(contact.id, recentMessages);
  const promptOptions = chooseReplyPromptOptions(context);
  const reply = await requestReply(context, (newestContact) =>
    buildReplyPrompt(context, promptOptions, newestContact),
  );
  if (!reply.text.trim()) throw new Error(EMPTY_REPLY_ERROR_TEXT);

  // If the user has switched the story mode on or off in the meantime, the reply has the wrong
  // format for the chat.
  const hasModeChanged = isImmersiveRoleplayEnabled(contact.id) !== isStoryMode;
  if (hasModeChanged) return { kind: 'storyModeChanged' };
  if (isStoryMode) return addStoryToChat(context, reply);
  return addReplyToChat(context, promptOptions, reply);
}
