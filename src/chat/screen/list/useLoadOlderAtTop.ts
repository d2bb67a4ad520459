import type { RefObject } from 'react';
import type { MessageListRef } from './MessageListRef';

/**
 * Does nothing on phones, because the list always reports there when the user reaches its start.
 */
export const useLoadOlderAtTop = (
  _list: RefObject<MessageListRef | null>,
  _firstId: string | undefined,
  _loadOlder: () => void,
): void => undefined;
