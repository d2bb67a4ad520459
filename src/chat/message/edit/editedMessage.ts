import { Keyboard } from 'react-native';
import { atomStore, editModalAtom, useAtomValue } from '@/core/state';
import type { QuotedMessage } from '@/model';

interface MessageEditModalState {
  visible: boolean;
  /** The text before the edit. */
  content: string;
  msgId: string;
  /** The message that the edited message quotes. Editing does not change this quote. */
  quotedMessage?: QuotedMessage;
}

export function openMessageEditor(message: Omit<MessageEditModalState, 'visible'>): void {
  Keyboard.dismiss();
  const request: MessageEditModalState = { visible: true, ...message };
  atomStore.set(editModalAtom, request);
}

export const closeMessageEditor = (): void =>
  atomStore.set(editModalAtom, (request) => ({ ...request, visible: false }));

export const useMessageEditModalState = (): MessageEditModalState => useAtomValue(editModalAtom);
