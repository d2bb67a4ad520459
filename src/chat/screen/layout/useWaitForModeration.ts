import { useCallback, useLayoutEffect, useRef } from 'react';
import { isAwaitingModeration } from '@/ai';
import type { LocalMessage } from '@/model';
import { waitForModeration } from '../../session/sending/textModeration';

/**
 * Returns a function that takes the id of a message, waits for the moderation, and resolves to
 * whether the message was approved.
 */
export function useWaitForModeration(chatId: string, messages: LocalMessage[]) {
  const latestMessages = useRef(messages);
  useLayoutEffect(() => {
    latestMessages.current = messages;
  });
  return useCallback(
    async (messageId: unknown): Promise<boolean> => {
      await waitForModeration(chatId);
      // Wait for the next frame, in which `latestMessages` gets the result of the moderation.
      await new Promise(requestAnimationFrame);
      return latestMessages.current.some(
        (message) => message.id === messageId && !isAwaitingModeration(message),
      );
    },
    [chatId],
  );
}
