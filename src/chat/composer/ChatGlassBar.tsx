import { memo } from 'react';
import { ChatBarBase } from './ChatBarBase';
import type { ChatBarProps } from './types';

/** The composer as glass that floats over the list. */
export const ChatGlassBar = memo((props: ChatBarProps) => (
  <ChatBarBase {...props} appearance="glass" />
));
ChatGlassBar.displayName = 'ChatGlassBar';
