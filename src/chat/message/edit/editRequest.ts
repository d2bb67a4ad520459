import { editModalAtom, store, useAtomValue } from '@/core/state';
import type { QuotedMessage } from '@/model';

/** The message that the user is editing. */
interface EditRequest {
  visible: boolean;
  /** The text before the edit. */
  content: string;
  msgId: string;
  /** The quoted message, which stays the same when the text changes. */
  quotedMessage?: QuotedMessage;
}

export function openEditSheet(message: Omit<EditRequest, 'visible'>): void {
  const request: EditRequest = { visible: true, ...message };
  store.set(editModalAtom, request);
}

export const closeEditSheet = (): void =>
  store.set(editModalAtom, (request) => ({ ...request, visible: false }));

export const useEditRequest = (): EditRequest => useAtomValue(editModalAtom);
