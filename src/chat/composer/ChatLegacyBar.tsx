import { memo } from 'react';
import { ChatBarBase } from './ChatBarBase';
import type { ChatBarProps } from './types';

/** The composer as a bar below the list of messages. */
export const ChatLegacyBar = memo((props: ChatBarProps) => (
  <ChatBarBase {...props} appearance="legacy" />
));
ChatLegacyBar.displayName = 'ChatLegacyBar';
