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
import { MODAL_TOAST, toast } from '@/platform/toast';
import { parseRoleRecalledMessageAction, peekRecalledMessageApi, SyncService } from '@/store/sync';
import { useScreenWork, type ScreenWork } from '@/ui/kit';
import { createReporter, type PageRecord } from './reports';

interface PeekInput {
  chatId: string;
  contact?: Contact;
  setMessages: Dispatch<SetStateAction<LocalMessage[]>>;
  page?: PageRecord;
}

/** How an attempt to pay for a recalled message has ended. */
type Payment =
  | { kind: 'paid' }
  /** `isErrorShown`: the API client has shown the server's response as an error. */
  | { kind: 'alreadyPaid'; isErrorShown: boolean }
  | { kind: 'notUploaded' }
  | { kind: 'failed'; isErrorShown: boolean }
  | { kind: 'cancelled' };

/** Matches the server's messages that the user has already paid for a message. */
const ALREADY_PAID = /(already|peeked|已查看|已偷看|重复)/i;

/** Pays for a recalled message on the server. Never rejects. */
async function payForMessage(chatId: string, cid: string, message: LocalMessage): Promise<Payment> {
  const signal = getSessionSignal();
  try {
    // The server only sells messages that it has. A message recalled just now may not be uploaded.
    const isUploaded =
      message.syncStatus === 'synced' || (await SyncService.syncMessage(chatId, message));
    if (signal.aborted) return { kind: 'cancelled' };
    if (!isUploaded) return { kind: 'notUploaded' };

    await peekRecalledMessageApi(cid, message.id);
    return signal.aborted ? { kind: 'cancelled' } : { kind: 'paid' };
  } catch (error) {
    if (signal.aborted) return { kind: 'cancelled' };
    const { status, message: reason, toast: shownText } = getServerError(error);
    if (status === 400 && reason && ALREADY_PAID.test(reason)) {
      return { kind: 'alreadyPaid', isErrorShown: Boolean(getShownErrorText(error)) };
    }
    // The API client shows errors for which the server gives a reason.
    return { kind: 'failed', isErrorShown: Boolean(reason || shownText) };
  }
}

const isPriceKnown = () =>
  SyncStorage.getItem(STORAGE_KEYS.RECALLED_MESSAGE_RULE_NEVER_REMIND) === 'true';

/**
 * Shows messages that the role has recalled. The user pays once for each message. The price is
 * confirmed in a dialog the first time.
 */
export function useRecalledMessagePeek({ chatId, contact, setMessages, page }: PeekInput) {
  const { t } = useTranslation();
  const begin = useScreenWork();
  const { assets, refetch: refetchAssets } = useAssets({ disableFetch: true });
  /** The message in the dialog about the price. */
  const [asked, setAsked] = useState<LocalMessage>();
  const [shown, setShown] = useState<LocalMessage>();
  const [isBusy, setIsBusy] = useState(false);
  /** Ids of the messages that are being paid for. Prevents double payments. */
  const idsBeingPaid = useRef(new Set<string>());
  const report = createReporter(page);
  const dialog = { id: 'view_withdrawn', title: t('抓到一条撤回消息~') };

  const showError = (text: string, id?: string) => {
    // The dialog would cover a toast of the screen.
    const options = asked ? { id, providerKey: MODAL_TOAST } : { id };
    toast.error(t(text), options);
  };

  function unlock(message: LocalMessage, { isHere }: ScreenWork): void {
    markRoleRecallUnlocked(chatId, message.id);
    setMessages((messages) =>
      messages.map((other) => (other.id === message.id ? { ...other, isPeeked: true } : other)),
    );
    if (isHere()) {
      setAsked(undefined);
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
        // Replaces an error that the API client may have shown about the upload.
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
    // If the balance is not loaded yet, the server decides.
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
    isAsking: asked !== undefined,
    /** Blocks the screen during a payment, so that the message does not open while the user types. */
    isBusy,
    title: dialog.title,
    /** The message to show. */
    shown,
    close: () => setShown(undefined),
    async open(message: LocalMessage): Promise<void> {
      if (!parseRoleRecalledMessageAction(message)) return;
      report.click('view_withdrawn_click');
      if (isRoleRecallUnlocked(chatId, message.id)) {
        setShown(message);
      } else if (isPriceKnown()) {
        await peek(message);
      } else {
        setAsked(message);
        report.view('popup_window_view', { content_info: dialog });
      }
    },
    cancel(): void {
      // A payment cannot be cancelled, and its message is about to open.
      if (isBusy) return;
      report.click('popup_window_click', { content_info: { ...dialog, content: 'cancel' } });
      setAsked(undefined);
    },
    async confirm(): Promise<void> {
      if (!asked) return;
      report.click('popup_window_click', { content_info: { ...dialog, content: 'confirm' } });
      SyncStorage.note(STORAGE_KEYS.RECALLED_MESSAGE_RULE_NEVER_REMIND, 'true');
      await peek(asked);
    },
  };
}
