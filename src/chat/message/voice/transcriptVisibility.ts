import { atom } from 'jotai';
import { useMemo } from 'react';
import { atomStore, showVoiceTextAtom, useAtomValue } from '@/core/state';

/* `showVoiceTextAtom` keeps the ids of messages with a visible transcript when the chat closes. */

export const showTranscript = (messageId: string): void =>
  atomStore.set(showVoiceTextAtom, (ids) => (ids.includes(messageId) ? ids : [...ids, messageId]));

export const hideTranscript = (messageId: string): void =>
  atomStore.set(showVoiceTextAtom, (ids) => ids.filter((id) => id !== messageId));

/**
 * Returns whether the transcript of a voice message is shown. Re-renders the component only if this
 * changes, and not when the transcript of another message is opened.
 */
export function useIsTranscriptShown(messageId: string): boolean {
  const isShownAtom = useMemo(
    () => atom((get) => get(showVoiceTextAtom).includes(messageId)),
    [messageId],
  );
  return useAtomValue(isShownAtom);
}
