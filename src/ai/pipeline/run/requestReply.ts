import { i18n } from '@/core/i18n';
import { atomStore, configAtom, getCidByChatId } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import {
  storeSettingsOfFetchedRole,
  fetchRoleToCopySettingsFrom,
  isBotVersionConflictError,
  resolveBotTemplateId,
} from '@/roles/contacts';
import { BILL_TITLE_SOLO_SEND } from '../../jobs/billTitles';
import type { AiRequestMessage } from '../../jobs/completionRequest';
import { resolvePromptMemoryList } from '../../memories';
import { getLastMessageType } from '../messageUtils';
import type { ReplyContext } from './replyContext';
import { stopMentioningEvent } from './replyEvent';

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
 * Requests a reply from the model, and marks the user's messages as read by the role. `buildPrompt`
 * receives the role's newest record. Rejects if the request fails, or if the reply was cancelled.
 */
export async function requestReply(
  context: ReplyContext,
  buildPrompt: (contact: Contact) => AiRequestMessage[],
): Promise<ModelReply> {
  const { attempt, event } = context;
  const contact = await attempt.rejectIfCancelled(updateSettingsAndMemories(context));
  attempt.chat.screens.markRead();
  if (event) stopMentioningEvent(event);
  try {
    return await sendPrompt(context, contact, buildPrompt(contact));
  } catch (error) {
    if (!isBotVersionConflictError(error)) throw error;
    // The server has refused the request, because the role's settings on this device are outdated.
    const bot = await attempt.rejectIfCancelled(fetchRoleToCopySettingsFrom(contact));
    const updated = storeSettingsOfFetchedRole(contact, bot);
    if (!updated) throw error;
    // `sendPrompt` uses the same idempotency key again. This works, because the server has not
    // created a job for the refused request.
    const reply = await sendPrompt(context, updated, buildPrompt(updated));
    if (updated.templateId) toast(i18n.t('该角色已由创作者更新'));
    return reply;
  }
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

async function sendPrompt(
  { attempt, askModel, callbacks, isStoryMode, options, recentMessages }: ReplyContext,
  contact: Contact,
  prompt: AiRequestMessage[],
): Promise<ModelReply> {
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
    idempotencyKey: options.idempotencyKey ?? attempt.id,
    onJob(state, id) {
      jobId = id;
      options.onJob?.(state, id);
    },
  });
  if (!attempt.isHandedOver) callbacks.refetchAssets?.();
  attempt.throwIfCancelled();
  return { text, jobId, promptedContact: contact };
}
