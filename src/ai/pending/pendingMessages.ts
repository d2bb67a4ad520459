import { readContent, type Contact, type LocalMessage } from '@/model';

/** So many messages of the user later, nobody waits for an answer to a transfer any more. */
export const PENDING_TRANSFER_HINT_USER_MESSAGE_LIMIT = 30;

const filterRoleMessages = (
  messages: readonly LocalMessage[],
  type: 'transfer' | 'red_packet',
  status: string,
): LocalMessage[] =>
  messages.filter(({ role, content }) => {
    if (role !== 'assistant') return false;
    const action = readContent(content);
    return action.type === type && 'status' in action && action.status === status;
  });

/** The role's transfers that the user has not answered. */
export const filterPendingTransferMessages = (messages: readonly LocalMessage[]): LocalMessage[] =>
  filterRoleMessages(messages, 'transfer', 'pending');

/** The role's red packets that the user has not opened. */
export const filterPendingRedPacketMessages = (messages: readonly LocalMessage[]): LocalMessage[] =>
  filterRoleMessages(messages, 'red_packet', 'issued');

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

/** What still awaits the user in a chat. Pending transfers are known already, not searched for. */
export const derivePendingMessagesFromChat = (
  chatMessages: readonly LocalMessage[],
  pendingTransferMessages: readonly LocalMessage[] = [],
) => ({
  pendingTransferMessages: filterActivePendingTransferHints(pendingTransferMessages, chatMessages),
  pendingRedPacketMessages: filterPendingRedPacketMessages(chatMessages),
});

const isSameList = (a: readonly LocalMessage[], b: readonly LocalMessage[]): boolean =>
  a.length === b.length &&
  a.every(({ id, content }, i) => id === b[i]!.id && content === b[i]!.content);

/** Whether the role's record lags behind its chat. */
export function shouldReconcilePendingMessages(
  { pendingTransferMessages = [], pendingRedPacketMessages = [] }: Contact,
  chatMessages: readonly LocalMessage[],
): boolean {
  const derived = derivePendingMessagesFromChat(chatMessages, pendingTransferMessages);
  return !(
    isSameList(derived.pendingTransferMessages, pendingTransferMessages) &&
    isSameList(derived.pendingRedPacketMessages, pendingRedPacketMessages)
  );
}
