import { Keyboard } from 'react-native';
import { editModalAtom, store, useAtomValue } from '@/core/state';
import type { QuotedMessage } from '@/model';

interface EditedMessage {
  visible: boolean;
  /** The text before the edit. */
  content: string;
  msgId: string;
  /** The message that the edited message quotes. Editing does not change this quote. */
  quotedMessage?: QuotedMessage;
}

/** Closes the composer's keyboard, and opens the sheet in which the user edits the message. */
export function openEditSheet(message: Omit<EditedMessage, 'visible'>): void {
  Keyboard.dismiss();
  const request: EditedMessage = { visible: true, ...message };
  store.set(editModalAtom, request);
}

export const closeEditSheet = (): void =>
  store.set(editModalAtom, (request) => ({ ...request, visible: false }));

export const useEditedMessage = (): EditedMessage => useAtomValue(editModalAtom);
