import { useRef, useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { hasMoreThan } from '@/core/balance';
import { oneAtATime } from '@/core/state';
import type { Contact, LocalMessage, TransferAction } from '@/model';
import { useScreenWork } from '@/ui/kit';
import { returnToChat } from '../returnToChat';
import { answerTransfer, type TransferAnswer } from './answerTransfer';

/** Whoever leaves the page and opens it again meanwhile must not give another answer. */
const answering = oneAtATime();

interface OpenedTransfer {
  contact?: Contact;
  message?: LocalMessage;
  transfer?: TransferAction;
}

/** Takes the user's answer, once, and goes back to the chat. */
export function useAnswerTransfer({ contact, message, transfer }: OpenedTransfer) {
  const begin = useScreenWork();
  const isAnswered = useRef(false);
  const [given, setGiven] = useState<TransferAnswer>();

  const answer = async (status: TransferAnswer) => {
    if (!contact || !message || !transfer || isAnswered.current) return;
    const work = begin();
    setGiven(status);
    if (!(await hasMoreThan())) return setGiven(undefined);
    isAnswered.current = true;
    if (await answerTransfer(contact, message, transfer, status)) {
      sensorTrack.click('button_click', {
        content_info: { title: status === 'received' ? 'receive' : 'refund' },
        content_add_info: { type: 'TRANSFER', content: String(transfer.amount) },
      });
    }
    work.ifHere(() => returnToChat(contact.id));
  };
  return {
    given,
    handleResponse: (status: TransferAnswer) => answering.run(() => answer(status)),
  };
}
