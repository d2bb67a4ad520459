import { memo } from 'react';
import { ChatBarBase } from './ChatBarBase';
import type { ChatBarProps } from './types';

/** The composer as glass controls that float over the list of messages. */
export const ChatGlassBar = memo((props: ChatBarProps) => (
  <ChatBarBase {...props} appearance="glass" />
));
ChatGlassBar.displayName = 'ChatGlassBar';
