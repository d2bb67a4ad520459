import type { RefObject } from 'react';
import type { MessageListRef } from './MessageListRef';

/**
 * Does nothing. This function is only needed in browsers: on phones, the list always reports when
 * the user reaches its start.
 */
export const useLoadOlderMessagesWhenAtTop = (
  _list: RefObject<MessageListRef | null>,
  _firstId: string | undefined,
  _loadOlder: (() => void) | undefined,
): void => undefined;
