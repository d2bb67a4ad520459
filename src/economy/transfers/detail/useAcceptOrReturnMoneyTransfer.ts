import { useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { ensureMinBalanceOrShowTopUp } from '@/core/balance';
import { runInBackground } from '@/core/diagnostics';
import { createTaskLock, useAtomValue } from '@/core/state';
import type { Contact, LocalMessage, TransferMessageContent } from '@/model';
import { useScreenTaskStarter } from '@/ui/kit';
import { returnToChat } from '../returnToChat';
import { acceptOrReturnTransfer, type TransferDecision } from './acceptOrReturnTransfer';

/**
 * Prevents a second decision while the first is being sent, even if the user has reopened the
 * screen.
 */
const acceptOrReturnTransferLock = createTaskLock();

export interface ReceivedTransfer {
  contact: Contact;
  /** The message in which a role (an AI character) has sent the money. */
  message: LocalMessage;
  transfer: TransferMessageContent;
}

/**
 * Accepts or returns a transfer when `handleResponse` is called, and then goes back to the chat.
 */
export function useAcceptOrReturnMoneyTransfer({ contact, message, transfer }: ReceivedTransfer) {
  const beginWork = useScreenTaskStarter();
  /**
   * Stays set after the decision was sent, so that the buttons remain disabled until the screen
   * closes.
   */
  const [chosenDecision, setChosenDecision] = useState<TransferDecision>();
  const isSendingDecision = useAtomValue(acceptOrReturnTransferLock.isRunningAtom);

  async function sendDecision(decision: TransferDecision): Promise<void> {
    const { isStillCurrent } = beginWork();
    setChosenDecision(decision);
    let isDecided = false;
    try {
      // The role replies to the decision, and each reply costs Pirra (the app's currency). So check
      // the balance first.
      const canPayReply = await ensureMinBalanceOrShowTopUp();
      if (!canPayReply) return;
      const outcome = await acceptOrReturnTransfer(contact, message, transfer, decision);
      isDecided = true;
      if (outcome === 'posted') {
        sensorTrack.click('button_click', {
          content_info: { title: decision === 'received' ? 'receive' : 'refund' },
          content_add_info: { type: 'TRANSFER', content: String(transfer.amount) },
        });
      }
      if (isStillCurrent()) returnToChat(contact.id);
    } finally {
      if (!isDecided) setChosenDecision(undefined);
    }
  }

  return {
    /** Undefined until the user has decided. */
    chosenDecision,
    /**
     * Whether to disable the buttons. Also true while a decision from an earlier visit to this
     * screen is still being sent.
     */
    isBusy: isSendingDecision || chosenDecision !== undefined,
    handleResponse(decision: TransferDecision): void {
      runInBackground(
        acceptOrReturnTransferLock.run(() => sendDecision(decision)),
        { module: 'transfers', operation: 'acceptOrReturn' },
      );
    },
  };
}
