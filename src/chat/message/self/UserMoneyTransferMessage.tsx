import { useFavoriteToggle } from '../actions/useFavoriteToggle';
import { useMessageActions } from '../actions/useMessageActions';
import { TransferMessage } from '../cards/TransferMessage';
import { MessageContextMenu } from '../menu/MessageContextMenu';
import { useMessageContext } from '../MessageContext';
import { MsgTag } from '../receipt/MsgTag';
import { UserMessageRow } from './UserMessageRow';

/** A transfer from the user, or the user's response to a role's transfer. */
export function UserMoneyTransferMessage() {
  const { message, contact } = useMessageContext();
  const { onDelete, onQuote } = useMessageActions();
  const onToggleFavorite = useFavoriteToggle({ type: 'transfer', content: message.content });
  return (
    <UserMessageRow isWide tag={<MsgTag right />}>
      <MessageContextMenu
        messageType="transfer"
        onDelete={onDelete}
        onQuote={onQuote}
        onToggleFavorite={onToggleFavorite}
      >
        <TransferMessage message={message} contactId={contact?.id} />
      </MessageContextMenu>
    </UserMessageRow>
  );
}
