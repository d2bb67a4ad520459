import { isCurrentUserId } from '@/core/profile/storedIds';
import type { MessageSenderType, TransferMessageContent } from '@/model';
import { formatTransferAmountForPrompt } from '../money/currency';

export interface TransferParties {
  profileUserId: string;
  contactUserId: string;
  currencyCode?: string;
}

/**
 * Describes a message about a transfer in one line for the role's prompt. The text depends on the
 * sender of the message, because the payer and the receiver can each send a message about the same
 * transfer.
 */
export function describeTransfer(
  { amount, note, status, transferRoleId }: TransferMessageContent,
  messageRole: MessageSenderType,
  { profileUserId, contactUserId, currencyCode }: TransferParties,
): string {
  const isUserMessage = messageRole === 'user';
  const isPayersMessage = isUserMessage
    ? isCurrentUserId(transferRoleId, profileUserId)
    : transferRoleId === contactUserId;
  const isPaidByUser = isUserMessage === isPayersMessage;
  // The text is for the role: "你" is the role, and "对方" is the user.
  const [sender, receiver] = isPaidByUser ? ['对方', '你'] : ['你', '对方'];
  const details = `转账金额是：${formatTransferAmountForPrompt(amount, currencyCode)}，转账备注是：${note || '无备注'}`;
  const startText = `${sender}向${receiver}发起了一次转账`;

  switch (status) {
    case 'pending':
      return `(${startText}，${details})`;
    case 'received':
      return isPayersMessage
        ? `(${startText}，该转账已被${receiver}接收，${details})`
        : `(${receiver}接收了${sender}的转账，${details})`;
    case 'rejected':
      return isPayersMessage
        ? `(${startText}，该转账已被${receiver}退还，${details})`
        : `(${receiver}退还了${sender}的转账，${details})`;
    default:
      return '';
  }
}
