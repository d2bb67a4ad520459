import type { RefObject } from 'react';
import type { MessageListRef } from './messageListTypes';

/** Does nothing on phones, where the list always reports that its start is reached. */
export const useLoadOlderAtTop = (
  _list: RefObject<MessageListRef | null>,
  _firstId: string | undefined,
  _loadOlder: () => void,
): void => undefined;
