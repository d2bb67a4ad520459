import { parseMessageContent, type Contact, type LocalMessage } from '@/model';

/**
 * After a role has sent a transfer, the chat list shows a hint about it until the user has sent
 * more than this number of messages.
 */
export const PENDING_TRANSFER_HINT_USER_MESSAGE_LIMIT = 30;

/**
 * All red packets of a chat, and the user's latest messages. The user's messages are needed because
 * the hint about a transfer disappears after `PENDING_TRANSFER_HINT_USER_MESSAGE_LIMIT` of them.
 * Other messages are allowed, but ignored.
 */
export type MessagesForReconciling = readonly LocalMessage[];

const filterRoleMessages = (
  messages: readonly LocalMessage[],
  type: 'transfer' | 'red_packet',
  status: string,
): LocalMessage[] =>
  messages.filter(({ role, content }) => {
    if (role !== 'assistant') return false;
    const action = parseMessageContent(content);
    return action.type === type && 'status' in action && action.status === status;
  });

/** Returns the role's transfers that the user has neither accepted nor refused. */
export const filterPendingTransferMessages = (messages: readonly LocalMessage[]): LocalMessage[] =>
  filterRoleMessages(messages, 'transfer', 'pending');

/** Returns the role's red packets (gifts of money) that the user has not opened. */
export const filterPendingRedPacketMessages = (messages: readonly LocalMessage[]): LocalMessage[] =>
  filterRoleMessages(messages, 'red_packet', 'issued');

/**
 * Returns the transfers for which the chat list still shows a hint. The hint disappears when the
 * user has written more than `PENDING_TRANSFER_HINT_USER_MESSAGE_LIMIT` messages after the
 * transfer.
 */
export function filterActivePendingTransferHints(
  transfers: readonly LocalMessage[],
  chatMessages: readonly LocalMessage[],
): LocalMessage[] {
  const userTimes = chatMessages
    .filter(({ role }) => role === 'user')
    .map(({ createdAt }) => createdAt);
  return transfers.filter(
    ({ createdAt }) =>
      !createdAt ||
      userTimes.filter((time) => time > createdAt).length <=
        PENDING_TRANSFER_HINT_USER_MESSAGE_LIMIT,
  );
}

/**
 * Returns the unopened red packets (gifts of money) in the chat, and those of the given pending
 * transfers for which the chat list still shows a hint.
 */
export const derivePendingMessagesFromChat = (
  chatMessages: MessagesForReconciling,
  pendingTransferMessages: readonly LocalMessage[] = [],
) => ({
  pendingTransferMessages: filterActivePendingTransferHints(pendingTransferMessages, chatMessages),
  pendingRedPacketMessages: filterPendingRedPacketMessages(chatMessages),
});

const haveSameContent = (a: readonly LocalMessage[], b: readonly LocalMessage[]): boolean =>
  a.length === b.length &&
  a.every(({ id, content }, i) => id === b[i]!.id && content === b[i]!.content);

/**
 * Whether a role's lists of pending transfers and red packets (gifts of money) are outdated, for
 * example because the user has claimed a red packet since.
 */
export function shouldReconcilePendingMessages(
  { pendingTransferMessages = [], pendingRedPacketMessages = [] }: Contact,
  chatMessages: MessagesForReconciling,
): boolean {
  const expected = derivePendingMessagesFromChat(chatMessages, pendingTransferMessages);
  return !(
    haveSameContent(expected.pendingTransferMessages, pendingTransferMessages) &&
    haveSameContent(expected.pendingRedPacketMessages, pendingRedPacketMessages)
  );
}
