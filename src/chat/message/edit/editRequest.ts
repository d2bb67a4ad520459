import { editModalAtom, store, useAtomValue } from '@/core/state';
import type { QuotedMessage } from '@/model';

/** Which message the edit sheet is open for. */
interface EditRequest {
  visible: boolean;
  /** The words to start from. */
  content: string;
  msgId: string;
  /** Stays with the words. */
  quotedMessage?: QuotedMessage;
}

export function openEditSheet(message: Omit<EditRequest, 'visible'>): void {
  const request: EditRequest = { visible: true, ...message };
  store.set(editModalAtom, request);
}

export const closeEditSheet = (): void =>
  store.set(editModalAtom, (request) => ({ ...request, visible: false }));

export const useEditRequest = (): EditRequest => useAtomValue(editModalAtom);
