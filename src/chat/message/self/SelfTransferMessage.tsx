import { useFavoriteToggle } from '../actions/useFavoriteToggle';
import { useRowActions } from '../actions/useRowActions';
import { TransferMessage } from '../cards/TransferMessage';
import { MessageContextMenu } from '../menu/MessageContextMenu';
import { useMessageContext } from '../MessageContext';
import { MsgTag } from '../receipt/MsgTag';
import { SelfRow } from './SelfRow';

/** A transfer from the user, or the user's response to a role's transfer. */
export function SelfTransferMessage() {
  const { message, contact } = useMessageContext();
  const { messageId, onDelete, onQuote } = useRowActions();
  const onToggleFavorite = useFavoriteToggle({ type: 'transfer', content: message.content });
  return (
    <SelfRow isWide tag={<MsgTag right />}>
      <MessageContextMenu
        messageId={messageId}
        messageType="transfer"
        onDelete={onDelete}
        onQuote={onQuote}
        onToggleFavorite={onToggleFavorite}
      >
        <TransferMessage message={message} contactId={contact?.id} />
      </MessageContextMenu>
    </SelfRow>
  );
}
