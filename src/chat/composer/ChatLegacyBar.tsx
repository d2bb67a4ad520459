import { memo } from 'react';
import { ChatBarBase } from './ChatBarBase';
import type { ChatBarProps } from './types';

/** The older design of the composer: a bar below the list of messages. */
export const ChatLegacyBar = memo((props: ChatBarProps) => (
  <ChatBarBase {...props} appearance="legacy" />
));
ChatLegacyBar.displayName = 'ChatLegacyBar';
