import { i18n } from '@/core/i18n';
import {
  configAtom,
  getCidByChatId,
  getContacts,
  pendingBubbleChangeAtom,
  store,
} from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import {
  applySourceSettings,
  fetchSourceBot,
  isBotVersionConflictError,
  resolveBotTemplateId,
} from '@/roles/contacts';
import { BILL_TITLE_SOLO_SEND } from '../../jobs/billTitles';
import type { AiMessage } from '../../jobs/completionJob';
import { resolvePromptMemoryList } from '../../memories';
import { AI_BEHAVIOR_CONFIG } from '../../prompt/behaviorConfig';
import { buildChatCompletionRequest } from '../../prompt/chat/buildChatCompletionRequest';
import { buildImmersiveRoleplayRequest } from '../../prompt/immersive/immersivePrompt';
import { hasAssistantRecalledInMessages } from '../../recall/roleRecall';
import { getLastMessageType } from '../messageUtils';
import {
  getRateLimitedTypes,
  isFirstAsyncTurnToday,
  syncRecalledCountFromHistory,
} from '../limits/dailyLimits';
import { detectPendingEvents } from '../moments/pendingMomentEvents';
import { getOfferedStickers } from '../stickers/replyStickers';
import type { ReplyContext } from './replyContext';

/** Returns how many replies the role has completed. */
export const getInteractionCount = (contactId: string): number =>
  getContacts().find(({ id }) => id === contactId)?.interactionCount ?? 0;

/** Decides what the prompt for this reply includes, such as the request for thoughts. */
export function planReplyTurn({
  contact: { id },
  recentMessages,
  input,
  isImmersive,
}: ReplyContext) {
  const { moments, profile } = input;
  const isAsyncTurn =
    !isImmersive && (getInteractionCount(id) + 1) % AI_BEHAVIOR_CONFIG.THINKING_INTERVAL === 0;
  syncRecalledCountFromHistory(id, recentMessages);
  return {
    isAsyncTurn,
    pendingEvents: isAsyncTurn && profile.id ? detectPendingEvents(moments, profile.id, id) : [],
    rateLimitedTypes: getRateLimitedTypes(id),
    hasRecalledInConversation: hasAssistantRecalledInMessages(recentMessages),
    isFirstAsyncTurnToday: isAsyncTurn && isFirstAsyncTurnToday(id),
  };
}

export type ReplyTurn = ReturnType<typeof planReplyTurn>;

interface ModelReply {
  text: string;
  /**
   * The id of the job that wrote the text. Undefined if the text does not come from the backend's
   * model.
   */
  jobId?: string;
  /** The role's record from which the prompt was built. */
  contact: Contact;
}

/**
 * Requests a reply from the model. If the server refuses the request because the role's settings on
 * this device are outdated, updates the settings and repeats the request. Rejects if the request
 * fails, or if the reply has become unwanted.
 */
export async function requestReply(context: ReplyContext, turn: ReplyTurn): Promise<ModelReply> {
  const contact = await refreshContact(context);
  try {
    return await requestModelReply(context, turn, contact);
  } catch (error) {
    if (!isBotVersionConflictError(error)) throw error;
    const bot = await context.run.rejectIfUnwanted(fetchSourceBot(context.contact));
    const updated = applySourceSettings(context.contact, bot);
    if (!updated) throw error;
    const reply = await requestModelReply(context, turn, updated);
    if (updated.templateId) toast(i18n.t('该角色已由创作者更新'));
    return reply;
  }
}

/** Resolves to the role with its newest settings and memories, which may come from the server. */
async function refreshContact({ run, contact, input }: ReplyContext): Promise<Contact> {
  const [prepared, memoryList] = await run.rejectIfUnwanted(
    Promise.all([input.callbacks.prepareContactForPrompt?.(), resolvePromptMemoryList(contact)]),
  );
  const current = prepared?.id === contact.id ? prepared : contact;
  return memoryList ? { ...current, memoryList } : current;
}

async function requestModelReply(
  context: ReplyContext,
  turn: ReplyTurn,
  contact: Contact,
): Promise<ModelReply> {
  const { run, recentMessages, input, options, isImmersive, event } = context;
  const request = buildModelRequest(context, turn, contact);
  run.chat.markRead();
  // Mention the new design of the chat bubbles in only one prompt, even if its reply fails.
  const isBubbleChangeMentioned = event?.bubbleChange === store.get(pendingBubbleChangeAtom);
  if (isBubbleChangeMentioned) store.set(pendingBubbleChangeAtom, null);

  let jobId: string | undefined;
  const type = isImmersive
    ? undefined
    : getLastMessageType(recentMessages, ['transfer', 'red_packet']);
  const text = await context.askModel(request, store.get(configAtom), type, {
    botTemplateId: resolveBotTemplateId(contact),
    botSettingVersion: contact.settingVersion,
    billTitle: options.billTitle ?? BILL_TITLE_SOLO_SEND,
    cid: getCidByChatId(contact.id),
    jobId: options.jobId,
    idempotencyKey: options.idempotencyKey ?? run.id,
    onJob(state, id) {
      jobId = id;
      options.onJob?.(state, id);
    },
  });
  if (!run.isHandedOver) input.callbacks.refetchAssets?.();
  run.throwIfUnwanted();
  return { text, jobId, contact };
}

function buildModelRequest(context: ReplyContext, turn: ReplyTurn, contact: Contact): AiMessage[] {
  const { recentMessages: messages, input, event, isImmersive } = context;
  const { profile, moments } = input;
  const extraContext = event?.prompt;
  if (isImmersive) {
    return buildImmersiveRoleplayRequest({ messages, contact, profile, extraContext });
  }
  return buildChatCompletionRequest({
    ...turn,
    messages,
    contact,
    moments,
    profile,
    remoteStickerListForAI: getOfferedStickers(),
    extraContext,
  }).messages;
}
