import { router } from 'expo-router';
import { atomStore, createAtomResetOnSignOut } from '@/core/state';
import type { LocalMessage } from '@/model';

/**
 * The message whose transfer was opened last. The transfer's screen reads this atom, because its
 * route contains only the id of the message.
 */
export const openedTransferMessageAtom = createAtomResetOnSignOut<LocalMessage | null>(null);

/** Opens the screen of a transfer, where the receiver can accept or return it. */
export function openMoneyTransferDetails(message: LocalMessage, contactId: string): void {
  atomStore.set(openedTransferMessageAtom, message);
  router.push({ pathname: '/transfer/detail', params: { contactId, messageId: message.id } });
}
