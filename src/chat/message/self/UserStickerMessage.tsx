import type { ActionOfKind } from '@/model';
import { useMessageActions } from '../actions/useMessageActions';
import { StickerWithReceipt } from '../content/StickerWithReceipt';
import { MessageContextMenu } from '../menu/MessageContextMenu';
import { MsgTag } from '../receipt/MsgTag';
import { UserMessageRow } from './UserMessageRow';

export const UserStickerMessage = ({ action }: { action: ActionOfKind<'sticker'> }) => (
  <UserMessageRow quotedMessage={action.quotedMessage} tag={<MsgTag right />}>
    <MessageContextMenu {...useMessageActions()}>
      <StickerWithReceipt sticker={action} sender="user" />
    </MessageContextMenu>
  </UserMessageRow>
);
