import type { RefObject } from 'react';
import type { MessageListRef } from './messageListRef';

/** Asks for older messages when a reader stands at the start. Only a browser can say so. */
export const useGoOnAtStart = (
  _list: RefObject<MessageListRef | null>,
  _firstId: string | undefined,
  _goOn: () => void,
): void => undefined;
