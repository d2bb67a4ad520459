import { reportError } from '@/core/diagnostics';
import { getChatSignal, rejectIfAborted } from '@/core/events';
import { atomStore, createTaskLock, fixedRedPacketTriggerAtom } from '@/core/state';
import type { Contact } from '@/model';
import { requestRedPacketFromServer } from '../../red-packets';
import type { RoleAction } from '../../reply/replyAction';
import { assignIdsToReplyMessages, hasThisDeviceReceivedReply } from '../delivery/replyMessageIds';
import { storeReplyMessages } from '../delivery/storeReplyMessages';
import { updateRoleStatusAndSendAnalytics } from '../effects/replyEffects';
import type { ReplyGenerationInput } from '../types';
import { getActiveChatReplies } from './ChatReplyManager';
import { createReplyMessages } from './createReplyMessages';
import { showRedPackets } from './showReply';

/**
 * Prevents two chats from requesting the red packet at the same time, because the server would issue
 * the same red packet to both chats.
 */
const redPacketRequestLock = createTaskLock();

/**
 * Requests the red packet (a gift of money) that each user receives once during a campaign, and
 * sends it as a message of the role. Never rejects. If the request fails, the app tries again when
 * the user opens the next chat.
 */
export async function handleGenerateFixedRedPacket(
  input: ReplyGenerationInput,
  campaignId: string,
): Promise<void> {
  const { contact } = input;
  if (!contact) return;
  const signal = getChatSignal(contact.id);
  try {
    // While another chat is requesting the red packet, `run` does nothing.
    await redPacketRequestLock.run(() =>
      requestAndSendRedPacket(input, contact, campaignId, signal),
    );
  } catch (error) {
    if (!signal.aborted) reportError(error, { module: 'ai', operation: 'sendFixedRedPacket' });
  }
}

/** Rejects if the chat is cleared or deleted. */
async function requestAndSendRedPacket(
  input: ReplyGenerationInput,
  contact: Contact,
  campaignId: string,
  signal: AbortSignal,
): Promise<void> {
  const outcome = await rejectIfAborted(
    signal,
    requestRedPacketFromServer({ campaignId, sender: contact, redPacketKind: 'fixed' }),
  );
  if (outcome.kind === 'issued') {
    // Skip a red packet that is already in a chat. The server issues the same red packet again if
    // the app was closed before it recorded the campaign as completed.
    const isReceived = await rejectIfAborted(signal, hasThisDeviceReceivedReply(outcome.action.id));
    if (!isReceived) await sendRedPacket(input, contact, outcome.action, signal);
  }
  if (outcome.kind === 'issued' || outcome.kind === 'limitReached') {
    // Record the campaign as completed, so that other chats do not request its red packet again.
    atomStore.set(fixedRedPacketTriggerAtom, (progress) => ({
      ...progress,
      triggedRedPacketActivityId: campaignId,
      turns: 0,
      redPacketMaxClaimLimitReached: outcome.kind === 'limitReached',
    }));
  }
}

/**
 * Stores a red packet as a message of the role, and then shows and uploads it. Rejects if the chat
 * is cleared or deleted in the meantime, which also deletes the message.
 */
async function sendRedPacket(
  input: ReplyGenerationInput,
  contact: Contact,
  redPacket: RoleAction & { id: string },
  signal: AbortSignal,
): Promise<void> {
  // Derive the message id from the red packet's id, so that `hasThisDeviceReceivedReply` finds the
  // message.
  const actions = assignIdsToReplyMessages([redPacket], redPacket.id);
  const messages = createReplyMessages(contact, actions, input.messages);
  await rejectIfAborted(signal, storeReplyMessages(contact.id, messages));
  const chat = getActiveChatReplies(contact.id);
  showRedPackets({ ...input, chat, contact }, messages);
  updateRoleStatusAndSendAnalytics(actions, contact);
}
