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

/**
 * What a role says, with its menu and, beside it, when it was said. A phone would first measure the
 * words in the whole row, then take the tag's room away, and keep a column that is wider than the
 * lines broken anew: so that room is free from the start.
 */
export const RoleBubble = ({ children, ...menu }: RoleBubbleProps) => (
  <View className="flex-row items-center gap-2 native:pr-12">
    <MessageContextMenu messageId={useMessageContext().message.id} {...menu}>
      {children}
    </MessageContextMenu>
    <View className="native:-mr-12">
      <MsgTag />
    </View>
  </View>
);
