import { useFocusEffect } from 'expo-router';
import { useCallback, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { openChat } from '@/roles/openChat';
import type { ChatSearchContext } from './useChatSearchContext';

/** The delay before the chat opens, in milliseconds. The pressed row flashes during this time. */
const OPENING_DELAY_MS = 600;

/**
 * Returns a function that opens the chat at a search result. If the user quickly presses several
 * results, only the last one opens.
 */
export function useChatSearchResultNavigation({ chatId, groupId }: ChatSearchContext) {
  const [selectedMessageId, setSelectedMessageId] = useState<string>();
  const openTimer = useRef<ReturnType<typeof setTimeout>>(undefined);

  useFocusEffect(
    useCallback(() => {
      setSelectedMessageId(undefined);
      return () => clearTimeout(openTimer.current);
    }, []),
  );

  const openMessage = (messageId: string) => {
    Keyboard.dismiss();
    setSelectedMessageId(messageId);
    clearTimeout(openTimer.current);
    openTimer.current = setTimeout(
      () => void openChat(groupId ?? chatId, { messageId }),
      OPENING_DELAY_MS,
    );
  };
  return { openMessage, selectedMessageId, setSelectedMessageId };
}
