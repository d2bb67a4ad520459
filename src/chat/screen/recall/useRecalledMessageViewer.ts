import { useState, type Dispatch, type SetStateAction } from 'react';
import { useTranslation } from 'react-i18next';
import { isRoleRecallPeeked, isRoleRecallUnlocked, markRoleRecallUnlocked } from '@/ai';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { parseRoleRecalledMessageAction } from '@/store/sync';
import { useScreenTaskStarter } from '@/ui/kit';
import { createPageTracker, type AnalyticsPageInfo } from './pageTracker';
import { usePayToViewRecalledMessage } from './usePayToViewRecalledMessage';

type RecalledMessageViewerState =
  | { kind: 'closed' }
  /** The modal asks the user to confirm the price. It stays open during the payment. */
  | { kind: 'asking'; message: LocalMessage }
  | { kind: 'shown'; message: LocalMessage };

const CLOSED_STATE: RecalledMessageViewerState = { kind: 'closed' };

interface RecalledMessageViewerInput {
  chatId: string;
  contact?: Contact;
  setMessages: Dispatch<SetStateAction<LocalMessage[]>>;
  page?: AnalyticsPageInfo;
}

/** Whether and where the user has paid to see a recalled message. */
type PaymentState = 'paidOnThisDevice' | 'paidOnOtherDevice' | 'unpaid';

function getPaymentState(chatId: string, message: LocalMessage): PaymentState {
  if (isRoleRecallUnlocked(chatId, message.id)) return 'paidOnThisDevice';
  return isRoleRecallPeeked(chatId, message) ? 'paidOnOtherDevice' : 'unpaid';
}

const hasConfirmedPriceBefore = () =>
  SyncStorage.getItem(STORAGE_KEYS.RECALLED_MESSAGE_RULE_NEVER_REMIND) === 'true';

/**
 * Opens messages that the role has recalled. The user pays once for each message. The first time, a
 * modal asks the user to confirm the price.
 */
export function useRecalledMessageViewer({
  chatId,
  contact,
  setMessages,
  page,
}: RecalledMessageViewerInput) {
  const { t } = useTranslation();
  const begin = useScreenTaskStarter();
  const [state, setState] = useState<RecalledMessageViewerState>(CLOSED_STATE);
  const isAsking = state.kind === 'asking';
  const report = createPageTracker(page);
  const modalInfo = { id: 'view_withdrawn', title: t('抓到一条撤回消息~') };

  const payment = usePayToViewRecalledMessage({
    chatId,
    cid: contact?.cid,
    showError({ messageKey, toastId: id }) {
      // The modal covers the toasts of the screen behind it, so while the modal is open, show the
      // toast in front of it.
      const options = isAsking ? { id, providerKey: MODAL_TOAST_PROVIDER_KEY } : { id };
      toast.error(t(messageKey), options);
    },
  });

  const show = (message: LocalMessage) => setState({ kind: 'shown', message });

  /** Pays for a message, and shows it if the user is still on this screen. */
  async function payAndShow(paidMessage: LocalMessage): Promise<void> {
    const { isStillCurrent } = begin();
    const isPaid = await payment.pay(paidMessage);
    if (!isPaid) return;
    setMessages((messages) =>
      messages.map((message) =>
        message.id === paidMessage.id ? { ...message, isPeeked: true } : message,
      ),
    );
    if (isStillCurrent()) show(paidMessage);
  }

  /**
   * Shows a message after the user has confirmed the price. Charges the user unless the message was
   * already paid for on another device. If the balance is below the price, shows an error instead,
   * even if the message would cost nothing.
   */
  async function payIfUnpaidAndShow(message: LocalMessage): Promise<void> {
    const isBalanceSufficient = payment.checkBalance();
    if (!isBalanceSufficient) return;
    // Read the state again, because the user may have paid while the modal was open.
    if (getPaymentState(chatId, message) === 'unpaid') {
      await payAndShow(message);
    } else {
      markRoleRecallUnlocked(chatId, message.id);
      show(message);
    }
  }

  return {
    isAsking,
    /**
     * Whether a payment is in progress. The screen must ignore all input in the meantime, because
     * the paid message opens as soon as the payment succeeds.
     */
    isBusy: payment.isBusy,
    title: modalInfo.title,
    /** The recalled message that is open. */
    shown: state.kind === 'shown' ? state.message : undefined,
    close: () => setState(CLOSED_STATE),
    async open(message: LocalMessage): Promise<void> {
      if (!parseRoleRecalledMessageAction(message)) return;
      report.click('view_withdrawn_click');
      if (getPaymentState(chatId, message) === 'paidOnThisDevice') {
        show(message);
      } else if (hasConfirmedPriceBefore()) {
        await payIfUnpaidAndShow(message);
      } else {
        setState({ kind: 'asking', message });
        report.view('popup_window_view', { content_info: modalInfo });
      }
    },
    cancel(): void {
      // Do not close the modal during a payment, which cannot be cancelled.
      if (payment.isBusy) return;
      report.click('popup_window_click', { content_info: { ...modalInfo, content: 'cancel' } });
      setState(CLOSED_STATE);
    },
    async confirm(): Promise<void> {
      if (state.kind !== 'asking') return;
      report.click('popup_window_click', { content_info: { ...modalInfo, content: 'confirm' } });
      SyncStorage.note(STORAGE_KEYS.RECALLED_MESSAGE_RULE_NEVER_REMIND, 'true');
      await payIfUnpaidAndShow(state.message);
    },
  };
}
