import { useFocusEffect } from 'expo-router';
import { useCallback, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { openChat } from '@/roles/openChat';
import type { ChatSearchContext } from './useChatSearchContext';

/** The pressed row flashes before the chat opens. */
const OPENING_DELAY_MS = 600;

/**
 * Opens the chat at a search result. If several results are pressed quickly, the last one opens.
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
      () => void openChat(groupId ?? chatId, { isGroup: !!groupId, messageId }),
      OPENING_DELAY_MS,
    );
  };
  return { openMessage, selectedMessageId, setSelectedMessageId };
}
