import { useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { hasMoreThan } from '@/core/balance';
import { oneAtATime, useAtomValue } from '@/core/state';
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
  const [given, setGiven] = useState<TransferAnswer>();
  const isAnswering = useAtomValue(answering.isRunningAtom);

  const answer = async (status: TransferAnswer) => {
    if (!contact || !message || !transfer) return;
    const { isHere } = begin();
    setGiven(status);
    if (!(await hasMoreThan())) return setGiven(undefined);
    if (await answerTransfer(contact, message, transfer, status)) {
      sensorTrack.click('button_click', {
        content_info: { title: status === 'received' ? 'receive' : 'refund' },
        content_add_info: { type: 'TRANSFER', content: String(transfer.amount) },
      });
    }
    if (isHere()) returnToChat(contact.id);
  };
  return {
    /** This answer is under way, or has been given. */
    given,
    /** Another page may still be at it. */
    isBusy: isAnswering || given !== undefined,
    handleResponse: (status: TransferAnswer) => answering.run(() => answer(status)),
  };
}
