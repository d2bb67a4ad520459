import { i18n } from '@/core/i18n';
import {
  atomStore,
  configAtom,
  getCidByChatId,
  getContacts,
  pendingBubbleChangeAtom,
  type PendingBubbleChange,
} from '@/core/state';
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
import { AI_BEHAVIOR_CONFIG } from '../../prompt/behaviorConfig';
import { buildChatCompletionRequest } from '../../prompt/chat/buildChatCompletionRequest';
import { buildImmersiveRoleplayRequest } from '../../prompt/immersive/immersivePrompt';
import type { RoleActionKindWithDailyLimit } from '../../prompt/limitedActions';
import type { PendingMomentEvent } from '../../prompt/pendingMomentEvents';
import { hasAssistantRecalledInMessages } from '../../recall/roleRecall';
import { getLastMessageType } from '../messageUtils';
import {
  getRateLimitedTypes,
  isFirstAsyncTurnToday,
  syncRecalledCountFromHistory,
} from '../limits/dailyLimits';
import { detectPendingEvents } from '../moments/pendingMomentEvents';
import { getStickersForPrompt } from '../stickers/replyStickers';
import type { ReplyContext } from './replyContext';

export function getNextReplyNumber(contactId: string): number {
  const role = getContacts().find(({ id }) => id === contactId);
  return (role?.interactionCount ?? 0) + 1;
}

/** The optional parts of a prompt. The parser of the reply must expect the same parts. */
export interface ReplyPromptOptions {
  /**
   * Whether the model also writes new memories and reactions to posts, in addition to the reply.
   * The code calls such a reply an "async turn", and one in every `THINKING_INTERVAL` replies is an
   * async turn.
   */
  isAsyncTurn: boolean;
  isFirstAsyncTurnToday: boolean;
  /** The user's actions in the moments feed to which the role should react. */
  pendingEvents: PendingMomentEvent[];
  /** The kinds of actions for which the role has reached its daily limit. */
  rateLimitedTypes: Set<RoleActionKindWithDailyLimit>;
  /** Whether the recent messages contain a message that the role has recalled. */
  hasRecalledInConversation: boolean;
}

export function chooseReplyPromptOptions({
  contact: { id },
  recentMessages,
  input,
  isStoryMode,
}: ReplyContext): ReplyPromptOptions {
  const { moments, profile } = input;
  const isAsyncTurn =
    !isStoryMode && getNextReplyNumber(id) % AI_BEHAVIOR_CONFIG.THINKING_INTERVAL === 0;
  // The role may have recalled messages on other devices. Count them first, because
  // `getRateLimitedTypes` checks whether the role has reached its daily limit for recalling
  // messages.
  syncRecalledCountFromHistory(id, recentMessages);
  return {
    isAsyncTurn,
    pendingEvents: isAsyncTurn && profile.id ? detectPendingEvents(moments, profile.id, id) : [],
    rateLimitedTypes: getRateLimitedTypes(id),
    hasRecalledInConversation: hasAssistantRecalledInMessages(recentMessages),
    isFirstAsyncTurnToday: isAsyncTurn && isFirstAsyncTurnToday(id),
  };
}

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
 * Requests a reply from the model, and marks the chat as read. If the server refuses the request
 * because the role's settings on this device are outdated, updates the settings and tries once more.
 * Rejects if the request fails, or if the reply was cancelled.
 */
export async function requestReply(
  context: ReplyContext,
  promptOptions: ReplyPromptOptions,
): Promise<ModelReply> {
  const { attempt, event } = context;
  const contact = await refreshContact(context);
  attempt.chat.markRead();
  if (event?.bubbleChange) clearPendingBubbleStyleChange(event.bubbleChange);
  try {
    return await sendPrompt(context, promptOptions, contact);
  } catch (error) {
    if (!isBotVersionConflictError(error)) throw error;
    const bot = await attempt.rejectIfCancelled(fetchRoleToCopySettingsFrom(contact));
    const updated = storeSettingsOfFetchedRole(contact, bot);
    if (!updated) throw error;
    // Send the request again, with the same idempotency key. The user pays only once, because the
    // server has refused the first request before creating a job.
    const reply = await sendPrompt(context, promptOptions, updated);
    if (updated.templateId) toast(i18n.t('该角色已由创作者更新'));
    return reply;
  }
}

/**
 * Resolves to the role with up-to-date settings and memories, which are fetched from the server if
 * necessary. Fetched memories are also cached, and all later prompts contain them.
 */
async function refreshContact({ attempt, contact, input }: ReplyContext): Promise<Contact> {
  const [prepared, memoryList] = await attempt.rejectIfCancelled(
    Promise.all([input.callbacks.prepareContactForPrompt?.(), resolvePromptMemoryList(contact)]),
  );
  const current = prepared?.id === contact.id ? prepared : contact;
  return memoryList ? { ...current, memoryList } : current;
}

/**
 * Sends the model a prompt that is built from the given record of the role. Then refetches the
 * user's balance, because replies cost money.
 */
async function sendPrompt(
  context: ReplyContext,
  promptOptions: ReplyPromptOptions,
  contact: Contact,
): Promise<ModelReply> {
  const { attempt, input, recentMessages, options, isStoryMode, askModel } = context;
  const prompt = buildPrompt(context, promptOptions, contact);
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
  if (!attempt.isHandedOver) input.callbacks.refetchAssets?.();
  attempt.throwIfCancelled();
  return { text, jobId, promptedContact: contact };
}

/**
 * Clears `pendingBubbleChangeAtom`, so that only one prompt asks the role to comment on the new
 * design of the chat bubbles, even if that prompt gets no reply.
 */
function clearPendingBubbleStyleChange(bubbleChange: PendingBubbleChange): void {
  // If the user has chosen another bubble design in the meantime, do not clear it, because the next
  // prompt must mention the newer design.
  if (atomStore.get(pendingBubbleChangeAtom) === bubbleChange)
    atomStore.set(pendingBubbleChangeAtom, null);
}

function buildPrompt(
  context: ReplyContext,
  promptOptions: ReplyPromptOptions,
  contact: Contact,
): AiRequestMessage[] {
  const { recentMessages: messages, input, event, isStoryMode } = context;
  const { profile, moments } = input;
  const extraContext = event?.prompt;
  if (isStoryMode) {
    return buildImmersiveRoleplayRequest({ messages, contact, profile, extraContext });
  }
  return buildChatCompletionRequest({
    ...promptOptions,
    messages,
    contact,
    moments,
    profile,
    remoteStickerListForAI: getStickersForPrompt(),
    extraContext,
  }).messages;
}
