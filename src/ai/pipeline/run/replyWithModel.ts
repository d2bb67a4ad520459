import { isImmersiveRoleplayEnabled } from '@/core/state';
import type { Contact } from '@/model';
import { resolvePromptMemoryList } from '../../memories';
import { extractStoryModeReplyText } from '../../reply/extractStoryModeReplyText';
import { syncRecalledCountFromHistory } from '../limits/dailyLimits';
import type { ReplyOutcome } from '../types';
import { addReplyToChat } from './addReplyToChat';
import type { ReplyContext } from './replyContext';
import { stopMentioningEvent } from './replyEvent';
import { EMPTY_REPLY_ERROR_TEXT } from './replyFailure';
import { chooseReplyPromptOptions } from './replyPrompt';
import { requestReply } from './requestReply';
import { sendReplyActions } from './sendReplyActions';

/**
 * Requests a reply from the model, stores and shows its messages, and applies its other actions.
 * Rejects if the model fails, if the response is unusable, or if the reply was cancelled.
 */
export async function replyWithModel(context: ReplyContext): Promise<ReplyOutcome> {
  const { attempt, chat, contact, event, isStoryMode, recentMessages } = context;
  // First update how many messages the role has recalled today, because the user may have chatted
  // on another device. The prompt offers a recall only below the daily limit.
  syncRecalledCountFromHistory(contact.id, recentMessages);
  const promptOptions = chooseReplyPromptOptions(context);
  const newestContact = await attempt.rejectIfCancelled(updateSettingsAndMemories(context));

  // From now on, the role has read the user's messages.
  chat.screens.markRead();
  if (event) stopMentioningEvent(event);
  const reply = await requestReply(context, promptOptions, newestContact);
  if (!reply.text.trim()) throw new Error(EMPTY_REPLY_ERROR_TEXT);

  // If the user has switched the story mode on or off in the meantime, the reply has the wrong
  // format for the chat.
  const hasModeChanged = isImmersiveRoleplayEnabled(contact.id) !== isStoryMode;
  if (hasModeChanged) return { kind: 'storyModeChanged' };
  if (!isStoryMode) return addReplyToChat(context, promptOptions, reply);

  const content = extractStoryModeReplyText(reply.text);
  if (!content) throw new Error(EMPTY_REPLY_ERROR_TEXT);
  await sendReplyActions(context, [{ type: 'text', content }], reply.jobId);
  return { kind: 'replied' };
}

/**
 * Resolves to the role with up-to-date settings and memories, which are fetched from the server if
 * necessary. Fetched memories are also cached, and all later prompts contain them.
 */
async function updateSettingsAndMemories({ contact, callbacks }: ReplyContext): Promise<Contact> {
  const [prepared, memoryList] = await Promise.all([
    callbacks.prepareContactForPrompt?.(),
    resolvePromptMemoryList(contact),
  ]);
  const current = prepared?.id === contact.id ? prepared : contact;
  return memoryList ? { ...current, memoryList } : current;
}
