import { useRef, useState } from 'react';
import { getRoleRecalledUnlockCost, markRoleRecallUnlocked } from '@/ai';
import { API_ERROR_TOAST, getAlreadyShownErrorText, getServerError } from '@/core/api';
import { useAssets } from '@/core/balance';
import { getSessionSignal } from '@/core/events';
import type { LocalMessage } from '@/model';
import { toast } from '@/platform/toast';
import { peekRecalledMessageApi, SyncService } from '@/store/sync';

/** The result of paying to see a message that the role has recalled. */
type PaymentResult =
  /** The user has paid, now or on another device. */
  | { kind: 'paid' }
  /** `error` is undefined if the API client has already shown the reason to the user. */
  | { kind: 'failed'; error?: PaymentError }
  /** The user has signed out. */
  | { kind: 'cancelled' };

interface PaymentError {
  /** The translation key of the message for the user. */
  messageKey: string;
  /** A toast with the same id is replaced. */
  toastId?: string;
}

const PAYMENT_FAILED: PaymentError = { messageKey: '查看失败，请稍后重试' };
/**
 * Shown if the recalled message could not be uploaded before the payment. If the API client has
 * already shown an error about the upload, this toast replaces that error, because both have the
 * same id.
 */
const MESSAGE_NOT_UPLOADED: PaymentError = { ...PAYMENT_FAILED, toastId: API_ERROR_TOAST.id };

/**
 * Recognises the error "already paid" by its message, because the error has no code. The pattern is
 * broad on purpose: showing a message for free is better than hiding one that the user has paid
 * for.
 */
const ALREADY_PAID_PATTERN = /(already|peeked|已查看|已偷看|重复)/i;

function isAlreadyPaidError(error: unknown): boolean {
  const { status, message } = getServerError(error);
  return status === 400 && message !== undefined && ALREADY_PAID_PATTERN.test(message);
}

/** Pays to see a message that the role has recalled. Never rejects. */
async function payToViewRecalledMessage(
  chatId: string,
  cid: string,
  message: LocalMessage,
): Promise<PaymentResult> {
  const signal = getSessionSignal();
  try {
    // A message that was just recalled may not be uploaded yet. Upload it first, because the server
    // only accepts payments for messages that it knows.
    const isUploaded =
      message.syncStatus === 'synced' || (await SyncService.syncMessage(chatId, message));
    if (signal.aborted) return { kind: 'cancelled' };
    if (!isUploaded) return { kind: 'failed', error: MESSAGE_NOT_UPLOADED };

    await peekRecalledMessageApi(cid, message.id);
    return signal.aborted ? { kind: 'cancelled' } : { kind: 'paid' };
  } catch (error) {
    if (signal.aborted) return { kind: 'cancelled' };
    if (isAlreadyPaidError(error)) {
      // The server has refused the payment, because the user has already paid for this message. So
      // remove the error toast, and show the message.
      if (getAlreadyShownErrorText(error)) toast.dismiss(API_ERROR_TOAST.id);
      return { kind: 'paid' };
    }
    const { message: reason, toast: shownText } = getServerError(error);
    const isReasonShown = Boolean(reason || shownText);
    return { kind: 'failed', error: isReasonShown ? undefined : PAYMENT_FAILED };
  }
}

interface PayToViewRecalledMessageInput {
  chatId: string;
  /** The id of the conversation on the server. Missing until the server knows the chat. */
  cid?: string;
  showError: (error: PaymentError) => void;
}

/** Charges the user for seeing messages that the role has recalled, once for each message. */
export function usePayToViewRecalledMessage({
  chatId,
  cid,
  showError,
}: PayToViewRecalledMessageInput) {
  const { assets, refetch: refetchAssets } = useAssets({ disableFetch: true });
  const [isBusy, setIsBusy] = useState(false);
  /** The payments in progress, by message id. Prevents paying twice. */
  const payments = useRef(new Map<string, Promise<boolean>>());

  /**
   * Unlocks the message after a successful payment, or shows why the payment has failed. Returns
   * whether the user has paid.
   */
  function handleResult(message: LocalMessage, payment: PaymentResult): boolean {
    switch (payment.kind) {
      case 'paid':
        markRoleRecallUnlocked(chatId, message.id);
        void refetchAssets();
        return true;
      case 'failed':
        if (payment.error) showError(payment.error);
        return false;
      case 'cancelled':
        return false;
    }
  }

  async function startPayment(message: LocalMessage): Promise<boolean> {
    if (!cid) {
      showError({ messageKey: '当前会话暂不可查看，请稍后重试' });
      return false;
    }
    setIsBusy(true);
    return handleResult(message, await payToViewRecalledMessage(chatId, cid, message));
  }

  return {
    /** Whether a payment is in progress. */
    isBusy,
    /** Returns whether the user's balance covers the price. If not, shows an error to the user. */
    checkBalance(): boolean {
      const balance = assets?.asset.balance;
      // If the balance is unknown, try to pay anyway, since the server checks the balance, too.
      if (balance === undefined || balance >= getRoleRecalledUnlockCost()) return true;
      showError({ messageKey: 'Pirra余额不足', toastId: 'no-pirra-balance' });
      void refetchAssets();
      return false;
    },
    /**
     * Pays for a message. If a payment for the message is in progress, for example after a double
     * press, waits for that payment instead. Resolves to whether the payment has succeeded. Shows
     * errors to the user. Never rejects.
     */
    pay(message: LocalMessage): Promise<boolean> {
      const inProgress = payments.current.get(message.id);
      if (inProgress) return inProgress;
      const payment = startPayment(message).finally(() => {
        payments.current.delete(message.id);
        setIsBusy(payments.current.size > 0);
      });
      payments.current.set(message.id, payment);
      return payment;
    },
  };
}
