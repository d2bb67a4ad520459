import { useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { checkBalance } from '@/core/balance';
import { createExclusiveTask, useAtomValue } from '@/core/state';
import type { Contact, LocalMessage, TransferAction } from '@/model';
import { useScreenTaskStarter } from '@/ui/kit';
import { returnToChat } from '../returnToChat';
import { answerTransfer, type TransferAnswer } from './answerTransfer';

/** Prevents a second answer to the transfer, even if the user has reopened the screen. */
const answerTransferTask = createExclusiveTask();

export interface ReceivedTransfer {
  contact: Contact;
  /** The role's message that contains the transfer. */
  message: LocalMessage;
  transfer: TransferAction;
}

/**
 * Handles the user's answer to a transfer: accepts or returns the money, and then goes back to the
 * chat.
 */
export function useAnswerTransfer({ contact, message, transfer }: ReceivedTransfer) {
  const beginWork = useScreenTaskStarter();
  const [chosenAnswer, setChosenAnswer] = useState<TransferAnswer>();
  const isAnswering = useAtomValue(answerTransferTask.isRunningAtom);

  /** Never rejects. */
  const answer = async (status: TransferAnswer) => {
    const { isStillCurrent } = beginWork();
    setChosenAnswer(status);
    // Check the balance first: the role's reply to the answer costs Pirra, the app's currency.
    const canPayReply = await checkBalance();
    if (!canPayReply) {
      setChosenAnswer(undefined);
      return;
    }
    const isNewAnswer = await answerTransfer(contact, message, transfer, status);
    if (isNewAnswer) {
      sensorTrack.click('button_click', {
        content_info: { title: status === 'received' ? 'receive' : 'refund' },
        content_add_info: { type: 'TRANSFER', content: String(transfer.amount) },
      });
    }
    if (isStillCurrent()) returnToChat(contact.id);
  };
  return {
    /** The user's answer, while it is being sent and afterwards. */
    chosenAnswer,
    /** Also true while an answer from an earlier visit to the screen is being sent. */
    isBusy: isAnswering || chosenAnswer !== undefined,
    handleResponse: (status: TransferAnswer) => answerTransferTask.run(() => answer(status)),
  };
}
