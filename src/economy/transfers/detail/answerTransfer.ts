import { getServerTime } from '@/core/api/serverTime';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { store, transferParamsAtom } from '@/core/state';
import type { Contact, LocalMessage, TransferAction } from '@/model';
import { toast } from '@/platform/toast';
import { findOtherAnswer } from './findOtherAnswer';

export type TransferAnswer = 'received' | 'rejected';

/**
 * Accepts or returns a role's transfer and hands that to the chat, which sees to all of it in the
 * same moment: a reload finds everything done, or nothing. Answers whether it was new.
 */
export async function answerTransfer(
  { cid }: Pick<Contact, 'cid'>,
  message: LocalMessage,
  transfer: TransferAction,
  status: TransferAnswer,
): Promise<boolean> {
  const signal = getSessionSignal();
  const other = await findOtherAnswer(cid, message);
  if (signal.aborted) return false;
  const transferAction = other ?? { ...transfer, status, responseTime: getServerTime() };
  store.set(transferParamsAtom, {
    transferAction,
    updatedOriginalMessage: { ...message, content: JSON.stringify(transferAction) },
    ...(other && { skipServerSync: true }),
  });
  if (other) toast(i18n.t(other.status === 'received' ? '已收款' : '已退还'));
  return !other;
}
