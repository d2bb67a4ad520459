import { useNavigation } from 'expo-router';
import { useRef, useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { hasMoreThan } from '@/core/balance';
import type { Contact, LocalMessage, TransferAction } from '@/model';
import { returnToChat } from '../returnToChat';
import { answerTransfer, type TransferAnswer } from './answerTransfer';

interface OpenedTransfer {
  contact?: Contact;
  message?: LocalMessage;
  transfer?: TransferAction;
}

/** Takes the user's answer, once, and goes back to the chat. */
export function useAnswerTransfer({ contact, message, transfer }: OpenedTransfer) {
  const navigation = useNavigation();
  const isAnswered = useRef(false);
  const [given, setGiven] = useState<TransferAnswer>();

  const handleResponse = async (status: TransferAnswer) => {
    if (!contact || !message || !transfer || isAnswered.current) return;
    isAnswered.current = true;
    if (!(await hasMoreThan())) {
      isAnswered.current = false;
      return;
    }
    setGiven(status);
    if (await answerTransfer(contact, message, transfer, status)) {
      sensorTrack.click('button_click', {
        content_info: { title: status === 'received' ? 'receive' : 'refund' },
        content_add_info: { type: 'TRANSFER', content: String(transfer.amount) },
      });
    }
    if (navigation.isFocused()) returnToChat(contact.id);
  };
  return { given, handleResponse };
}
