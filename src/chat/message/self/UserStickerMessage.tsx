import type { MessageContentOfKind } from '@/model';
import { useMessageActions } from '../actions/useMessageActions';
import { StickerWithReadReceipt } from '../content/StickerWithReadReceipt';
import { MessageContextMenu } from '../menu/MessageContextMenu';
import { MsgTag } from '../receipt/MsgTag';
import { UserMessageRow } from './UserMessageRow';

export const UserStickerMessage = ({ action }: { action: MessageContentOfKind<'sticker'> }) => (
  <UserMessageRow quotedMessage={action.quotedMessage} tag={<MsgTag right />}>
    <MessageContextMenu {...useMessageActions()}>
      <StickerWithReadReceipt sticker={action} sender="user" />
    </MessageContextMenu>
  </UserMessageRow>
);
