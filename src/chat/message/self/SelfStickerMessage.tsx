import type { ActionOfKind } from '@/model';
import { useRowActions } from '../actions/useRowActions';
import { StickerWithReceipt } from '../content/StickerWithReceipt';
import { MessageContextMenu } from '../menu/MessageContextMenu';
import { MsgTag } from '../receipt/MsgTag';
import { SelfRow } from './SelfRow';

export const SelfStickerMessage = ({ action }: { action: ActionOfKind<'sticker'> }) => (
  <SelfRow quotedMessage={action.quotedMessage} tag={<MsgTag right />}>
    <MessageContextMenu {...useRowActions()}>
      <StickerWithReceipt sticker={action} sender="user" />
    </MessageContextMenu>
  </SelfRow>
);
