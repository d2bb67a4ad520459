import { i18n } from '@/core/i18n';
import { atomStore, configAtom, getCidByChatId } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import {
  fetchRoleToCopySettingsFrom,
  isBotVersionConflictError,
  resolveBotTemplateId,
  storeSettingsOfFetchedRole,
} from '@/roles/contacts';
import { BILL_TITLE_SOLO_SEND } from '../../jobs/billTitles';
import { getLastMessageType } from '../messageUtils';
import type { ReplyContext } from './replyContext';
import { buildReplyPrompt, type ReplyPromptOptions } from './replyPrompt';

export interface ModelReply {
  text: string;
  /**
   * The id of the job that wrote the text. Undefined if the text does not come from the backend's
   * model.
   */
  jobId?: string;
  /**
   * The role's record from which the prompt was built. The model only knows these settings, not
   * later changes.
   */
  promptedContact: Contact;
}

/**
 * Requests the text of a reply from the model. If the role's settings on this device are outdated,
 * updates them and tries again. Rejects if the request fails, or if the reply was cancelled.
 */
export async function requestReply(
  context: ReplyContext,
  promptOptions: ReplyPromptOptions,
  contact: Contact,
): Promise<ModelReply> {
  try {
    return await sendPrompt(context, promptOptions, contact);
  } catch (error) {
    if (!isBotVersionConflictError(error)) throw error;
    const bot = await context.attempt.rejectIfCancelled(fetchRoleToCopySettingsFrom(contact));
    const updatedContact = storeSettingsOfFetchedRole(contact, bot);
    if (!updatedContact) throw error;
    // `sendPrompt` uses the same idempotency key again. This works, because the server has not
    // created a job for the refused request.
    const reply = await sendPrompt(context, promptOptions, updatedContact);
    if (updatedContact.templateId) toast(i18n.t('该角色已由创作者更新'));
    return reply;
  }
}

async function sendPrompt(
  context: ReplyContext,
  promptOptions: ReplyPromptOptions,
  contact: Contact,
): Promise<ModelReply> {
  const { attempt, askModel, callbacks, isStoryMode, options, recentMessages } = context;
  const prompt = buildReplyPrompt(context, promptOptions, contact);
  // Replies to a transfer or a red packet have a job type of their own, except in a story.
  const jobType = isStoryMode
    ? undefined
    : getLastMessageType(recentMessages, ['transfer', 'red_packet']);
  let jobId: string | undefined;
  const text = await askModel(prompt, atomStore.get(configAtom), jobType, {
    botTemplateId: resolveBotTemplateId(contact),
    botSettingVersion: contact.settingVersion,
    billTitle: options.billTitle ?? BILL_TITLE_SOLO_SEND,
    cid: getCidByChatId(contact.id),
    jobId: options.jobId,
    idempotencyKey: options.idempotencyKey,
    onJob(state, id) {
      jobId = id;
      options.onJob?.(state, id);
    },
  });
  // Update the user's balance, because even a cancelled reply costs money.
  if (attempt.cancelReason !== 'sessionEnded') callbacks.refetchAssets?.();
  attempt.throwIfCancelled();
  return { text, jobId, promptedContact: contact };
}
