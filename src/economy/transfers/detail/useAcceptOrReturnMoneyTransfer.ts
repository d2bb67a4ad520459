import { useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { hasBalanceOrShowToast } from '@/core/balance';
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

export interface TransferInChat {
  contact: Contact;
  /** The message that contains `transfer`. */
  message: LocalMessage;
  transfer: TransferMessageContent;
}

/** Accepts or returns a transfer from a role, and then goes back to the chat. */
export function useAcceptOrReturnMoneyTransfer({ contact, message, transfer }: TransferInChat) {
  const startScreenTask = useScreenTaskStarter();
  const [decisionInProgress, setDecisionInProgress] = useState<TransferDecision>();
  const [isDecided, setIsDecided] = useState(false);
  const isLocked = useAtomValue(acceptOrReturnTransferLock.isRunningAtom);

  async function sendDecision(decision: TransferDecision): Promise<void> {
    const { isStillCurrent } = startScreenTask();
    setDecisionInProgress(decision);
    try {
      // The role replies to the decision, and each reply costs Pirra (the app's currency). So check
      // the balance first.
      const canPayReply = await hasBalanceOrShowToast();
      if (!canPayReply) return;
      const outcome = await acceptOrReturnTransfer(contact, message, transfer, decision);
      setIsDecided(true);
      if (outcome === 'posted') {
        sensorTrack.click('button_click', {
          content_info: { title: decision === 'received' ? 'receive' : 'refund' },
          content_add_info: { type: 'TRANSFER', content: String(transfer.amount) },
        });
      }
      if (isStillCurrent()) returnToChat(contact.id);
    } finally {
      setDecisionInProgress(undefined);
    }
  }

  return {
    decisionInProgress,
    /**
     * False while a decision is being sent, even if it was made before the screen was reopened.
     * Stays false after the decision, until the screen has closed.
     */
    canDecide: !isLocked && !isDecided,
    decide(decision: TransferDecision): void {
      runInBackground(
        acceptOrReturnTransferLock.run(() => sendDecision(decision)),
        { module: 'transfers', operation: 'acceptOrReturn' },
      );
    },
  };
}
