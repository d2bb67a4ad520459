import { isOwnId } from '@/core/profile/storedIds';
import type { MessageRole, TransferAction } from '@/model';
import { formatTransferAmountForPrompt } from '../money/currency';

/** Who is who in a chat's transfers, and the currency that they are told in. */
export interface TransferParties {
  profileUserId: string;
  contactUserId: string;
  currencyCode?: string;
}

/**
 * One line on a transfer, told to the role. An answered transfer is stored twice: by the side that
 * made it, with its outcome, and by the side that answered.
 */
export function narrateTransfer(
  { amount, note, status, transferRoleId }: TransferAction,
  storedAs: MessageRole,
  { profileUserId, contactUserId, currencyCode }: TransferParties,
): string {
  const isUserMessage = storedAs === 'user';
  const isByOwnSide = isUserMessage
    ? isOwnId(transferRoleId, profileUserId)
    : transferRoleId === contactUserId;
  const [sender, receiver] = isUserMessage === isByOwnSide ? ['对方', '你'] : ['你', '对方'];
  const details = `转账金额是：${formatTransferAmountForPrompt(amount, currencyCode)}，转账备注是：${note || '无备注'}`;
  const started = `${sender}向${receiver}发起了一次转账`;

  switch (status) {
    case 'pending':
      return `(${started}，${details})`;
    case 'received':
      return isByOwnSide
        ? `(${started}，该转账已被${receiver}接收，${details})`
        : `(${receiver}接收了${sender}的转账，${details})`;
    case 'rejected':
      return isByOwnSide
        ? `(${started}，该转账已被${receiver}退还，${details})`
        : `(${receiver}退还了${sender}的转账，${details})`;
    default:
      return '';
  }
}
