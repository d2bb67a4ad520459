import { router } from 'expo-router';
import { accountAtom, store } from '@/core/state';
import type { LocalMessage } from '@/model';

/** The message whose transfer was opened last. The address of its screen has only its id. */
export const openedTransferAtom = accountAtom<LocalMessage | null>(null);

/** Shows a transfer, which its receiver can accept or return. */
export function openTransfer(message: LocalMessage, contactId: string): void {
  store.set(openedTransferAtom, message);
  router.push({ pathname: '/transfer/detail', params: { contactId, messageId: message.id } });
}
