import type { ReactNode } from 'react';
import { View } from 'react-native';
import type { MessageMenuHandlers } from '../menu/menuEntries';
import { MessageContextMenu } from '../menu/MessageContextMenu';
import { MsgTag } from '../receipt/MsgTag';

interface RoleBubbleProps extends MessageMenuHandlers {
  messageType?: string;
  isTranslated?: boolean;
  children: ReactNode;
}

/**
 * A role's bubble, with the time and the read receipt beside it. On phones, a fixed padding
 * reserves space for the time and the receipt, because a long text would otherwise fill the whole
 * width.
 */
export const RoleBubble = ({ children, ...menu }: RoleBubbleProps) => (
  <View className="flex-row items-center gap-2 native:pr-12">
    <MessageContextMenu {...menu}>{children}</MessageContextMenu>
    <View className="native:-mr-12">
      <MsgTag />
    </View>
  </View>
);
