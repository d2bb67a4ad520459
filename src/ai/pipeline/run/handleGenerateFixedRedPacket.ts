import { reportError } from '@/core/diagnostics';
import { getChatSignal } from '@/core/events';
import { atomStore, createTaskLock, fixedRedPacketTriggerAtom } from '@/core/state';
import type { Contact } from '@/model';
import { requestRedPacketFromServer } from '../../red-packets';
import type { RoleAction } from '../../reply/replyAction';
import { assignIdsToReplyMessages } from '../delivery/replyMessageIds';
import { updateListStateForMessage } from '../delivery/chatListState';
import { storeReplyMessages } from '../delivery/storeReplyMessages';
import { updateMoneyOfferedByRoleToUser } from '../delivery/updateMoneyOfferedByRoleToUser';
import { updateRoleStatusAndSendAnalytics } from '../effects/replyEffects';
import type { ReplyGenerationInput } from '../types';
import { getActiveChatReplies } from './ChatReplyManager';

/**
 * Prevents two chats from requesting the red packet at the same time. The server would issue the
 * same red packet to both chats, but only one of them could store the message.
 */
const redPacketRequestLock = createTaskLock();

/**
 * Requests the red packet (a gift of money) that each user receives once during a campaign, and
 * sends it as a message of the role. Never rejects. If no red packet was sent, the app tries again
 * when the user opens the next chat.
 */
export async function handleGenerateFixedRedPacket(
  input: ReplyGenerationInput,
  campaignId: string,
): Promise<void> {
  const { contact } = input;
  if (!contact) return;
  try {
    // While another chat is requesting the red packet, `run` does nothing.
    await redPacketRequestLock.run(() => requestAndSendRedPacket(input, contact, campaignId));
  } catch (error) {
    reportError(error, { module: 'ai', operation: 'sendFixedRedPacket' });
  }
}

async function requestAndSendRedPacket(
  input: ReplyGenerationInput,
  contact: Contact,
  campaignId: string,
): Promise<void> {
  const signal = getChatSignal(contact.id);
  const outcome = await requestRedPacketFromServer({
    campaignId,
    sender: contact,
    redPacketKind: 'fixed',
  });
  // If the chat was cleared or deleted during the request, do not send the red packet there. The
  // server issues the same red packet again for the next chat.
  if (signal.aborted) return;
  if (outcome.kind === 'limitReached') {
    markRedPacketCampaignCompleted(campaignId, { redPacketMaxClaimLimitReached: true });
  }
  if (outcome.kind !== 'issued') return;

  await sendRedPacket(input, contact, outcome.action, signal);
  if (!signal.aborted) markRedPacketCampaignCompleted(campaignId);
}

/**
 * Records a campaign for red packets as completed, so that other chats do not request another red
 * packet from it.
 */
const markRedPacketCampaignCompleted = (
  campaignId: string,
  change: { redPacketMaxClaimLimitReached?: true } = {},
): void =>
  atomStore.set(fixedRedPacketTriggerAtom, (stored) => ({
    ...stored,
    triggedRedPacketActivityId: campaignId,
    turns: 0,
    ...change,
  }));

/**
 * Stores a red packet (a gift of money) as a message of the role, and shows it without a typing
 * delay. If the chat is cleared or deleted in the meantime, the message is deleted with it and not
 * shown.
 */
async function sendRedPacket(
  { messages: shown, profile, syncMultipleMessages }: ReplyGenerationInput,
  contact: Contact,
  redPacket: RoleAction & { id: string },
  signal: AbortSignal,
): Promise<void> {
  const replyManager = getActiveChatReplies(contact.id);
  // If the app was closed before it stored the message, the server issues the same red packet
  // again. Derive the message id from the red packet's id, to avoid a duplicate message.
  const actions = assignIdsToReplyMessages([redPacket], redPacket.id);
  const messages = replyManager.createMessages(contact, actions, shown);
  await storeReplyMessages(contact.id, messages);
  if (signal.aborted) return;
  void syncMultipleMessages(messages);
  updateMoneyOfferedByRoleToUser(contact.id, 'add', messages);
  messages.forEach((message) => {
    replyManager.showMessage(message);
    updateListStateForMessage(message, contact.id, profile.id);
  });
  updateRoleStatusAndSendAnalytics(actions, contact);
}
