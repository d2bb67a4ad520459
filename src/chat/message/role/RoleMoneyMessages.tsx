import { updateRole } from '@/core/state';
import type { GiftMessageContent, RedPacketMessageContent } from '@/model';
import { applyPendingMessagesUpdate } from '@/roles/contacts/pendingMessages';
import { useFavoriteToggle } from '../actions/useFavoriteToggle';
import { useMessageActions } from '../actions/useMessageActions';
import { GiftMessage } from '../cards/GiftMessage';
import { RedPacketMessage } from '../cards/RedPacketMessage';
import { TransferMessage } from '../cards/TransferMessage';
import { useMessageContext } from '../MessageContext';
import { RoleBubble } from './RoleBubble';

/**
 * Returns a function that deletes the message. If the message is a pending transfer or red packet,
 * also removes it from the role's list of pending payments.
 */
function useDeleteMoneyMessage(
  field: 'pendingTransferMessages' | 'pendingRedPacketMessages',
): (() => void) | undefined {
  const { message, contact, onDelete } = useMessageContext();
  if (!onDelete) return undefined;
  return () => {
    if (contact) {
      updateRole(contact.id, (role) =>
        applyPendingMessagesUpdate(role, field, { type: 'delete', deleted: [message] }),
      );
    }
    onDelete();
  };
}

/** A transfer from a role, or a role's response to a transfer from the user. */
export function RoleMoneyTransferMessage({ transferId }: { transferId?: string }) {
  const { message, contact } = useMessageContext();
  const { onDelete, onQuote } = useMessageActions();
  const onDeleteUnanswered = useDeleteMoneyMessage('pendingTransferMessages');
  const onToggleFavorite = useFavoriteToggle({ type: 'transfer', content: message.content });
  return (
    <RoleBubble
      messageType="transfer"
      onDelete={transferId ? onDeleteUnanswered : onDelete}
      onQuote={onQuote}
      onToggleFavorite={onToggleFavorite}
    >
      <TransferMessage message={message} contactId={contact?.id} isUserMessage={false} />
    </RoleBubble>
  );
}

export function RoleRedPacketMessage({ redPacket }: { redPacket: RedPacketMessageContent }) {
  const { message, onOpenRedPacketModal } = useMessageContext();
  const { onQuote } = useMessageActions();
  return (
    <RoleBubble onDelete={useDeleteMoneyMessage('pendingRedPacketMessages')} onQuote={onQuote}>
      <RedPacketMessage
        redPacket={redPacket}
        onPress={onOpenRedPacketModal && (() => onOpenRedPacketModal(message))}
      />
    </RoleBubble>
  );
}

export function RoleGiftMessage({ action }: { action: GiftMessageContent }) {
  const { message, handleOpenGift } = useMessageContext();
  const { onDelete, onQuote } = useMessageActions();
  return (
    <RoleBubble onDelete={onDelete} onQuote={onQuote}>
      <GiftMessage
        action={action}
        onPress={handleOpenGift && (() => handleOpenGift(message.id, action.productCode))}
      />
    </RoleBubble>
  );
}
