import type { TFunction } from 'i18next';
import { PendingSvg, ReceiveSvg, RejectSvg } from '@/ui/icons';

interface TransferFacts {
  status?: string;
  note?: string;
  hasUserPaid: boolean;
  /** The one in whose row the card stands has paid, and is not acknowledging somebody's payment. */
  hasAuthorPaid: boolean;
}

/** How a transfer card tells where the money is. One without a known state says nothing. */
export function getTransferConfig(
  { status, note, hasUserPaid, hasAuthorPaid }: TransferFacts,
  t: TFunction,
): { Glyph?: typeof PendingSvg; text: string } {
  switch (status) {
    case 'pending':
      return { Glyph: PendingSvg, text: note || t(hasUserPaid ? '你发起了一笔转账' : '请收款') };
    case 'received':
      return { Glyph: ReceiveSvg, text: t(hasAuthorPaid ? '已被接收' : '已收款') };
    case 'rejected':
      return { Glyph: RejectSvg, text: t(hasAuthorPaid ? '已被退还' : '已退还') };
    default:
      return { text: '' };
  }
}
