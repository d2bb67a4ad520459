import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useMessageContext } from '../MessageContext';
import { ChatUnreadDivider } from './ChatUnreadDivider';
import { TimeMsgTag } from './TimeMsgTag';

/** A row that shows something, with what stands above it: its day and the unread divider. */
export function RowFrame({ children }: { children: ReactNode }) {
  const { message, showTimeMsg, showUnreadDivider } = useMessageContext();
  return (
    <View id={message.id} className="pb-4">
      {showTimeMsg ? <TimeMsgTag time={message.createdAt} /> : null}
      {showUnreadDivider ? <ChatUnreadDivider /> : null}
      {children}
    </View>
  );
}
