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
      // The moderation has ended, but `latestMessages` gets the result only with the next render.
      // So wait for one frame.
      await new Promise(requestAnimationFrame);
      return latestMessages.current.some(
        (message) => message.id === messageId && !isAwaitingModeration(message),
      );
    },
    [chatId],
  );
}
