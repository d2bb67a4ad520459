import { useCallback, useLayoutEffect, useRef } from 'react';
import { isUnchecked } from '@/ai';
import type { LocalMessage } from '@/model';
import { whenChecked } from '../../session/sending/textChecks';

/** Tells whether a message has passed its check, as soon as that is over. */
export function useTextVerdict(chatId: string, messages: LocalMessage[]) {
  const newest = useRef(messages);
  useLayoutEffect(() => {
    newest.current = messages;
  });
  return useCallback(
    async (messageId: unknown): Promise<boolean> => {
      await whenChecked(chatId);
      // The screen shows by then what has become of the message.
      await new Promise(requestAnimationFrame);
      return newest.current.some((message) => message.id === messageId && !isUnchecked(message));
    },
    [chatId],
  );
}
