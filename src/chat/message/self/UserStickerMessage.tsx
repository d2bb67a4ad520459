import type { ActionOfKind } from '@/model';
import { useRowActions } from '../actions/useRowActions';
import { StickerWithReceipt } from '../content/StickerWithReceipt';
import { MessageContextMenu } from '../menu/MessageContextMenu';
import { MsgTag } from '../receipt/MsgTag';
import { UserMessageRow } from './UserMessageRow';

export const UserStickerMessage = ({ action }: { action: ActionOfKind<'sticker'> }) => (
  <UserMessageRow quotedMessage={action.quotedMessage} tag={<MsgTag right />}>
    <MessageContextMenu {...useRowActions()}>
      <StickerWithReceipt sticker={action} sender="user" />
    </MessageContextMenu>
  </UserMessageRow>
);
