import type { ReactNode } from 'react';
import { View } from 'react-native';
import type { MenuHandlers } from '../menu/menuEntries';
import { MessageContextMenu } from '../menu/MessageContextMenu';
import { useMessageContext } from '../MessageContext';
import { MsgTag } from '../receipt/MsgTag';

interface RoleBubbleProps extends MenuHandlers {
  messageType?: string;
  isTranslated?: boolean;
  children: ReactNode;
}

/** What a role says, with its menu and, beside it, when it was said. */
export const RoleBubble = ({ children, ...menu }: RoleBubbleProps) => (
  <View className="flex-row items-center gap-2">
    <MessageContextMenu messageId={useMessageContext().message.id} {...menu}>
      {children}
    </MessageContextMenu>
    <MsgTag />
  </View>
);
