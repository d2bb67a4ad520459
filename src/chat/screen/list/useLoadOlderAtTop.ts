import type { RefObject } from 'react';
import type { MessageListRef } from './MessageListRef';

/** Does nothing on phones, where the list itself always reports that its start is reached. */
export const useLoadOlderAtTop = (
  _list: RefObject<MessageListRef | null>,
  _firstId: string | undefined,
  _loadOlder: () => void,
): void => undefined;
