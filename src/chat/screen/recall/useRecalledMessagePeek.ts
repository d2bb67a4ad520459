import { useRef, useState, type Dispatch, type SetStateAction } from 'react';
import { useTranslation } from 'react-i18next';
import {
  getRoleRecalledUnlockCost,
  isRoleRecallPeeked,
  isRoleRecallUnlocked,
  markRoleRecallUnlocked,
} from '@/ai';
import { API_ERROR_TOAST, getServerError, getShownErrorText } from '@/core/api';
import { useAssets } from '@/core/balance';
import { getSessionSignal } from '@/core/events';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import { MODAL_TOAST_PROVIDER, toast } from '@/platform/toast';
import { parseRoleRecalledMessageAction, peekRecalledMessageApi, SyncService } from '@/store/sync';
import { useScreenTask, type ScreenTask } from '@/ui/kit';
import { createPageReporter, type PageInfo } from './pageReporter';

interface RecalledMessagePeekInput {
  chatId: string;
  contact?: Contact;
  setMessages: Dispatch<SetStateAction<LocalMessage[]>>;
  page?: PageInfo;
}

/** The result of paying to see a message that the role has recalled. */
type PaymentResult =
  | { kind: 'paid' }
  /** `isErrorShown`: the API client has already shown the server's response as an error. */
  | { kind: 'alreadyPaid'; isErrorShown: boolean }
  | { kind: 'notUploaded' }
  | { kind: 'failed'; isErrorShown: boolean }
  | { kind: 'cancelled' };

/** Matches the server's error messages that mean "already paid". */
const ALREADY_PAID_PATTERN = /(already|peeked|已查看|已偷看|重复)/i;

/** Pays to see a message that the role has recalled. Never rejects. */
async function payForMessage(
  chatId: string,
  cid: string,
  message: LocalMessage,
): Promise<PaymentResult> {
  const signal = getSessionSignal();
  try {
    // The server sells only messages that it has, and a message that was just recalled may not be
    // uploaded yet.
    const isUploaded =
      message.syncStatus === 'synced' || (await SyncService.syncMessage(chatId, message));
    if (signal.aborted) return { kind: 'cancelled' };
    if (!isUploaded) return { kind: 'notUploaded' };

    await peekRecalledMessageApi(cid, message.id);
    return signal.aborted ? { kind: 'cancelled' } : { kind: 'paid' };
  } catch (error) {
    if (signal.aborted) return { kind: 'cancelled' };
    const { status, message: reason, toast: shownText } = getServerError(error);
    if (status === 400 && reason && ALREADY_PAID_PATTERN.test(reason)) {
      return { kind: 'alreadyPaid', isErrorShown: Boolean(getShownErrorText(error)) };
    }
    // The API client shows an error to the user if the server has given a reason.
    return { kind: 'failed', isErrorShown: Boolean(reason || shownText) };
  }
}

const hasConfirmedPrice = () =>
  SyncStorage.getItem(STORAGE_KEYS.RECALLED_MESSAGE_RULE_NEVER_REMIND) === 'true';

/**
 * Lets the user pay to see messages that the role has recalled, once for each message. The first
 * time, a modal asks the user to confirm the price.
 */
export function useRecalledMessagePeek({
  chatId,
  contact,
  setMessages,
  page,
}: RecalledMessagePeekInput) {
  const { t } = useTranslation();
  const begin = useScreenTask();
  const { assets, refetch: refetchAssets } = useAssets({ disableFetch: true });
  /** The message for which the modal asks to confirm the price. */
  const [messageToConfirm, setMessageToConfirm] = useState<LocalMessage>();
  const [shown, setShown] = useState<LocalMessage>();
  const [isBusy, setIsBusy] = useState(false);
  /** Ids of the messages that are being paid for. Prevents paying twice. */
  const idsBeingPaid = useRef(new Set<string>());
  const report = createPageReporter(page);
  const modalInfo = { id: 'view_withdrawn', title: t('抓到一条撤回消息~') };

  const showError = (text: string, id?: string) => {
    // While the modal is open, show the toast in front of it, since the modal would cover a toast
    // of the screen.
    const options = messageToConfirm ? { id, providerKey: MODAL_TOAST_PROVIDER } : { id };
    toast.error(t(text), options);
  };

  function unlock(message: LocalMessage, { isStillCurrent }: ScreenTask): void {
    markRoleRecallUnlocked(chatId, message.id);
    setMessages((messages) =>
      messages.map((other) => (other.id === message.id ? { ...other, isPeeked: true } : other)),
    );
    if (isStillCurrent()) {
      setMessageToConfirm(undefined);
      setShown(message);
    }
  }

  async function payAndUnlock(cid: string, message: LocalMessage): Promise<void> {
    const work = begin();
    const payment = await payForMessage(chatId, cid, message);
    switch (payment.kind) {
      case 'paid':
        unlock(message, work);
        void refetchAssets();
        break;
      case 'alreadyPaid':
        if (payment.isErrorShown) toast.dismiss(API_ERROR_TOAST.id);
        unlock(message, work);
        void refetchAssets();
        break;
      case 'notUploaded':
        // Use the id of the API client's toast, so that this error replaces the API client's error
        // about the upload.
        showError('查看失败，请稍后重试', API_ERROR_TOAST.id);
        break;
      case 'failed':
        if (!payment.isErrorShown) showError('查看失败，请稍后重试');
        break;
      case 'cancelled':
        break;
    }
  }

  async function peek(message: LocalMessage): Promise<void> {
    const balance = assets?.asset.balance;
    // If the balance is unknown, try to pay anyway, since the server checks the balance, too.
    if (balance !== undefined && balance < getRoleRecalledUnlockCost()) {
      showError('Pirra余额不足', 'no-pirra-balance');
      void refetchAssets();
      return;
    }
    if (isRoleRecallPeeked(chatId, message)) {
      unlock(message, begin());
      return;
    }
    if (!contact?.cid) {
      showError('当前会话暂不可查看，请稍后重试');
      return;
    }
    if (idsBeingPaid.current.has(message.id)) return;
    idsBeingPaid.current.add(message.id);
    setIsBusy(true);
    try {
      await payAndUnlock(contact.cid, message);
    } finally {
      idsBeingPaid.current.delete(message.id);
      setIsBusy(idsBeingPaid.current.size > 0);
    }
  }

  return {
    isAsking: messageToConfirm !== undefined,
    /**
     * Whether a payment is in progress. The screen is blocked meanwhile, so that the message does
     * not open while the user is typing.
     */
    isBusy,
    title: modalInfo.title,
    /** The recalled message that is open. */
    shown,
    close: () => setShown(undefined),
    async open(message: LocalMessage): Promise<void> {
      if (!parseRoleRecalledMessageAction(message)) return;
      report.click('view_withdrawn_click');
      if (isRoleRecallUnlocked(chatId, message.id)) {
        setShown(message);
      } else if (hasConfirmedPrice()) {
        await peek(message);
      } else {
        setMessageToConfirm(message);
        report.view('popup_window_view', { content_info: modalInfo });
      }
    },
    cancel(): void {
      // Do not close the modal during a payment, which cannot be cancelled.
      if (isBusy) return;
      report.click('popup_window_click', { content_info: { ...modalInfo, content: 'cancel' } });
      setMessageToConfirm(undefined);
    },
    async confirm(): Promise<void> {
      if (!messageToConfirm) return;
      report.click('popup_window_click', { content_info: { ...modalInfo, content: 'confirm' } });
      SyncStorage.note(STORAGE_KEYS.RECALLED_MESSAGE_RULE_NEVER_REMIND, 'true');
      await peek(messageToConfirm);
    },
  };
}
