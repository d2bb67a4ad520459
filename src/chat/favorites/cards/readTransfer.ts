import { toText } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { isCurrentUserId } from '@/core/profile/storedIds';
import type { FavoriteItem } from '@/model';
import { normalizeTransferStatus, type TransferStatus } from '@/store/favorites';

interface KeptTransfer {
  /** With two decimals. */
  amount: string;
  status: TransferStatus;
  note: string;
  hasAuthorPaid: boolean;
}

function parse(content: string): Record<string, unknown> {
  try {
    return Object(JSON.parse(content)) as Record<string, unknown>;
  } catch {
    // Do not log the content, which is private.
    logger.error('Failed to parse transfer content');
    return {};
  }
}

/**
 * Reads a transfer from the content of a favorite. Missing or invalid fields get default values.
 */
export function readTransfer(
  { content, role, senderId }: Pick<FavoriteItem, 'content' | 'role' | 'senderId'>,
  user: { id?: string; uid2?: string },
): KeptTransfer {
  const { amount, status, note, transferRoleId } = parse(content);
  const payer = toText(transferRoleId);
  const isOfUser = role === 'user';
  const hasUserPaid = payer ? isCurrentUserId(payer, user.id, user.uid2) : isOfUser;
  const cents = Number(amount);
  return {
    amount: (Number.isFinite(cents) ? cents / 100 : 0).toFixed(2),
    status: normalizeTransferStatus(status),
    note: toText(note),
    hasAuthorPaid:
      // The user may have paid with the linked account, whose id differs from the sender's.
      payer && senderId && !(isOfUser && hasUserPaid)
        ? payer === senderId
        : hasUserPaid === isOfUser,
  };
}
