import { getSessionGeneration } from '@/core/events';
import { i18n } from '@/core/i18n';
import { changeRole, store, transferParamsAtom } from '@/core/state';
import type { Contact, LocalMessage, TransferAction } from '@/model';
import { toast } from '@/platform/toast';
import { applyPendingMessagesUpdate } from '@/roles/contacts/pendingMessages';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { findOtherAnswer } from './findOtherAnswer';

export type TransferAnswer = 'received' | 'rejected';

/** Accepts or returns a role's transfer and hands that to the chat. Answers whether it was new. */
export async function answerTransfer(
  { id: contactId, cid }: Pick<Contact, 'id' | 'cid'>,
  message: LocalMessage,
  transfer: TransferAction,
  status: TransferAnswer,
): Promise<boolean> {
  const session = getSessionGeneration();
  const other = await findOtherAnswer(cid, message);
  if (session !== getSessionGeneration()) return false;
  const transferAction = other ?? { ...transfer, status, responseTime: Date.now() };
  const content = JSON.stringify(transferAction);

  changeRole(contactId, (role) =>
    applyPendingMessagesUpdate(role, 'pendingTransferMessages', {
      type: 'delete',
      deleted: [message],
    }),
  );
  if (shouldUseDatabase(contactId)) {
    // The chat writes it once more.
    await MessageRepository.updateContent(message.id, content, Boolean(other)).catch(() => {});
    if (session !== getSessionGeneration()) return false;
  }
  store.set(transferParamsAtom, {
    transferAction,
    updatedOriginalMessage: { ...message, content },
    ...(other && { skipServerSync: true }),
  });
  if (other) toast(i18n.t(other.status === 'received' ? '已收款' : '已退还'));
  return !other;
}
