import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';

const KEY = STORAGE_KEYS.CHAT_PREFERENCE_DOT_SEEN;

const isUnseen = (): boolean => SyncStorage.getItem(KEY) === null;

/** Whether the chat preferences still wait for their first visit, and what notes it. */
export function useChatPreferenceMark() {
  const [isMarked, setIsMarked] = useState(isUnseen);
  useFocusEffect(useCallback(() => setIsMarked(isUnseen()), []));

  const see = () => {
    if (isMarked) SyncStorage.note(KEY, 'true');
    setIsMarked(false);
  };
  return { isMarked, see };
}
