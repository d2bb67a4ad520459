import { getStringOrEmpty } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { isCurrentUserId } from '@/core/profile/storedIds';
import type { FavoriteItem } from '@/model';
import { normalizeTransferStatus, type MoneyTransferStatus } from '@/store/favorites';

interface FavoritedMoneyTransfer {
  /** The amount with two decimal places. */
  amount: string;
  status: MoneyTransferStatus;
  note: string;
  hasSenderPaid: boolean;
}

function parseTransferContent(content: string): Record<string, unknown> {
  try {
    return Object(JSON.parse(content)) as Record<string, unknown>;
  } catch {
    // Do not log the content of the transfer, because it is private.
    logger.error('Failed to parse transfer content');
    return {};
  }
}

/**
 * Reads a transfer from the content of a favourite. Uses default values for missing or invalid
 * fields.
 */
export function parseFavoritedMoneyTransfer(
  { content, role, senderId }: Pick<FavoriteItem, 'content' | 'role' | 'senderId'>,
  user: { id?: string; uid2?: string },
): FavoritedMoneyTransfer {
  const { amount, status, note, transferRoleId } = parseTransferContent(content);
  const payerId = getStringOrEmpty(transferRoleId);
  const isFromUser = role === 'user';
  const hasUserPaid = payerId ? isCurrentUserId(payerId, user.id, user.uid2) : isFromUser;
  const cents = Number(amount);
  return {
    amount: (Number.isFinite(cents) ? cents / 100 : 0).toFixed(2),
    status: normalizeTransferStatus(status),
    note: getStringOrEmpty(note),
    hasSenderPaid:
      // Do not compare the ids if the user is both the payer and the sender. The user can have two
      // ids (`id` and `uid2`), so the ids may differ.
      payerId && senderId && !(isFromUser && hasUserPaid)
        ? payerId === senderId
        : hasUserPaid === isFromUser,
  };
}
