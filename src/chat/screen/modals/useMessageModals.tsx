import { useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { RedPacketModal } from '@/economy';
import type { Contact, EndedCallMessageContent, LocalMessage } from '@/model';
import { startCallIfMicrophoneAllowed } from '../../composer/actions/startCallIfMicrophoneAllowed';
import type { UseChatResult } from '../../session/types';
import { getChatSendPermission } from '../chatAvailability';
import { useRecallConfirmation } from '../recall/useRecallConfirmation';
import { useRecalledMessageModals } from '../recall/useRecalledMessageModals';
import { useGiftOpening } from './useGiftOpening';

interface MessageModalsInput {
  chatId: string;
  chat: Pick<UseChatResult, 'messages' | 'recallMessage' | 'setMessages' | 'handleOpenGift'>;
  contact?: Contact;
}

/** Starts a new voice call when the user presses the record of an earlier call. */
async function callAgain(contact: Contact, { callId }: EndedCallMessageContent): Promise<void> {
  const isAllowed = await startCallIfMicrophoneAllowed(contact.id, contact);
  if (!isAllowed) return;
  sensorTrack.click('voice_recall_click', {
    page_info: { id: contact.id, title: contact.name, type: 'ROLE' },
    content_info: { id: callId, type: 'voice_call', content: 'voice_recall' },
  });
}

/**
 * Returns the modals that open when the user presses a message, and the callbacks that open these
 * modals. `useRenderRow` makes the callbacks stable.
 */
export function useMessageModals({ chatId, chat, contact }: MessageModalsInput) {
  const { recallMessage, setMessages } = chat;
  const page = contact && { id: contact.id, title: contact.name, type: 'ROLE' };
  const recallConfirmation = useRecallConfirmation({ recallMessage, page });
  const recalledMessage = useRecalledMessageModals({ chatId, contact, setMessages, page });
  const gift = useGiftOpening({ chatId, chat, page });
  /**
   * The message whose red packet (a gift of money) is open. Do not update this message when the
   * user claims the red packet, because the modal must not change.
   */
  const [redPacketMessage, setRedPacketMessage] = useState<LocalMessage>();

  const canCall = contact !== undefined && getChatSendPermission(contact).canSendMessages;
  const messageHandlers = {
    onCallAgain: canCall
      ? (call: EndedCallMessageContent) => void callAgain(contact, call)
      : undefined,
    onRecallMessage: recallConfirmation.open,
    onOpenRoleRecalledMessage: (message: LocalMessage) => void recalledMessage.open(message),
    onOpenRedPacketModal: setRedPacketMessage,
    handleOpenGift: gift.open,
  };
  const messageModals = contact ? (
    <>
      {recallConfirmation.modal}
      {recalledMessage.modals}
      <RedPacketModal
        visible={redPacketMessage !== undefined}
        message={redPacketMessage}
        contact={contact}
        onClose={() => setRedPacketMessage(undefined)}
      />
      {gift.modal}
    </>
  ) : null;
  return { messageHandlers, messageModals };
}
