import { useState } from 'react';
import { RedPacketModal } from '@/economy';
import type { CallRecordAction, Contact, LocalMessage } from '@/model';
import type { UseChatResult } from '../../session/types';
import { getChatStanding } from '../chatStanding';
import { RecallDialogs, useMessageRecall, useRecalledMessagePeek } from '../recall';
import { callBack } from './callBack';
import { useGiftOpening } from './useGiftOpening';

interface RowDialogsInput {
  chatId: string;
  chat: Pick<UseChatResult, 'messages' | 'recallMessage' | 'setMessages' | 'handleOpenGift'>;
  contact?: Contact;
}

/** What messages open above the chat when they are pressed, and what opens it. */
export function useRowDialogs({ chatId, chat, contact }: RowDialogsInput) {
  const page = contact && { id: contact.id, title: contact.name, type: 'ROLE' };
  const recall = useMessageRecall({ recallMessage: chat.recallMessage, page });
  const peek = useRecalledMessagePeek({ chatId, contact, setMessages: chat.setMessages, page });
  const gift = useGiftOpening({ chatId, chat, page });
  const [redPacket, setRedPacket] = useState<LocalMessage>();
  return {
    openers: {
      onCallBack:
        contact && getChatStanding(contact).canWrite
          ? (call: CallRecordAction) => void callBack(contact, call)
          : undefined,
      onRecallMessage: recall.ask,
      onOpenRoleRecalledMessage: (message: LocalMessage) => void peek.open(message),
      onOpenRedPacketModal: setRedPacket,
      handleOpenGift: gift.open,
    },
    dialogs: contact ? (
      <>
        <RecallDialogs recall={recall} peek={peek} contact={contact} />
        <RedPacketModal
          visible={redPacket !== undefined}
          message={redPacket}
          contact={contact}
          onClose={() => setRedPacket(undefined)}
        />
        {gift.overlay}
      </>
    ) : null,
  };
}
