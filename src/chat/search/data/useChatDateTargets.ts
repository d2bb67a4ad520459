/*
 * Reads a chat's dates from the message repository whenever the screen gains focus, and hands them
 * out with a loading flag. Earlier dates stay in place while a new read runs.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { MessageRepository, type ChatDateTarget } from '@/store/messages';
import { reportSearchFailure } from './reportSearchFailure';

/** The days on which something was said, read anew at each visit of the screen. */
export function useChatDateTargets(chatId: string) {
  const [targets, setTargets] = useState<ChatDateTarget[]>([]);
  const [isLoading, setIsLoading] = useState(true);

  useFocusEffect(
    useCallback(() => {
      // Belongs to one visit. Leaving the screen or changing the chat clears it, so a late answer
      // changes no state and a late error is not reported.
      let isCurrent = true;
      const read = async () => {
        setIsLoading(true);
        const found = await MessageRepository.getChatDateTargets(chatId).catch((error: unknown) => {
          if (isCurrent) reportSearchFailure(error, 'loadDateTargets', chatId);
          return [];
        });
        if (!isCurrent) return;
        setTargets(found);
        setIsLoading(false);
      };
      void read();
      return () => {
        isCurrent = false;
      };
    }, [chatId]),
  );
  return { targets, isLoading };
}
