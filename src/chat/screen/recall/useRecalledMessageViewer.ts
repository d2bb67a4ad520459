import { useState, type Dispatch, type SetStateAction } from 'react';
import { useTranslation } from 'react-i18next';
import {
  getRoleRecalledUnlockCost,
  isRoleRecallPeeked,
  isRoleRecallUnlocked,
  markRoleRecallUnlocked,
} from '@/ai';
import { showErrorToast } from '@/core/api';
import { useAssets } from '@/core/balance';
import { createTaskLock, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { parseRoleRecalledMessageAction } from '@/store/sync';
import { useScreenTaskStarter } from '@/ui/kit';
import { createPageTracker, type AnalyticsPageInfo } from './pageTracker';
import { payToViewRecalledMessage } from './payToViewRecalledMessage';

type RecalledMessageViewerState =
  | { kind: 'closed' }
  /** The modal asks the user to confirm the price. It stays open during the payment. */
  | { kind: 'asking'; message: LocalMessage }
  | { kind: 'shown'; message: LocalMessage };

/** Prevents a second payment while a payment is in progress, for example after a double press. */
const paymentLock = createTaskLock();

const hasConfirmedPriceBefore = () =>
  SyncStorage.getItem(STORAGE_KEYS.RECALLED_MESSAGE_RULE_NEVER_REMIND) === 'true';

interface RecalledMessageViewerInput {
  chatId: string;
  contact?: Contact;
  setMessages: Dispatch<SetStateAction<LocalMessage[]>>;
  page?: AnalyticsPageInfo;
}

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
  const startScreenTask = useScreenTaskStarter();
  const { assets, refetch: refetchAssets } = useAssets({ disableFetch: true });
  const [state, setState] = useState<RecalledMessageViewerState>({ kind: 'closed' });
  const [isPaying, setIsPaying] = useState(false);
  const tracker = createPageTracker(page);
  const modalInfo = { id: 'view_withdrawn', title: t('抓到一条撤回消息~') };
  // The modal covers the toasts of the screen behind it, so while the modal is open, show toasts in
  // front of it.
  const toastHost = state.kind === 'asking' ? { providerKey: MODAL_TOAST_PROVIDER_KEY } : undefined;

  /** Resolves to whether the user has paid. If not, shows an error. Never rejects. */
  async function pay(message: LocalMessage, cid: string): Promise<boolean> {
    setIsPaying(true);
    try {
      await payToViewRecalledMessage(chatId, cid, message);
      return true;
    } catch (error) {
      showErrorToast(error, t('查看失败，请稍后重试'), toastHost);
      return false;
    } finally {
      setIsPaying(false);
    }
  }

  /**
   * Charges the user and shows the message. A user who has paid on another device is not charged
   * again, but still needs a sufficient balance.
   */
  async function payAndShow(message: LocalMessage): Promise<void> {
    const balance = assets?.asset.balance;
    // If the balance is unknown, try to pay anyway, since the server checks the balance, too.
    if (balance !== undefined && balance < getRoleRecalledUnlockCost()) {
      toast.error(t('Pirra余额不足'), { id: 'no-pirra-balance', ...toastHost });
      void refetchAssets();
      return;
    }
    if (isRoleRecallPeeked(chatId, message)) {
      markRoleRecallUnlocked(chatId, message.id);
      setState({ kind: 'shown', message });
      return;
    }
    // The server does not know the chat yet.
    if (!contact?.cid) {
      toast.error(t('当前会话暂不可查看，请稍后重试'), toastHost);
      return;
    }
    const { isStillCurrent } = startScreenTask();
    const hasPaid = await pay(message, contact.cid);
    if (!hasPaid) return;
    setMessages((messages) =>
      messages.map((shown) => (shown.id === message.id ? { ...shown, isPeeked: true } : shown)),
    );
    void refetchAssets();
    if (isStillCurrent()) setState({ kind: 'shown', message });
  }

  return {
    isAsking: state.kind === 'asking',
    isBusy: isPaying,
    title: modalInfo.title,
    shown: state.kind === 'shown' ? state.message : undefined,
    close: () => setState({ kind: 'closed' }),
    async open(message: LocalMessage): Promise<void> {
      if (!parseRoleRecalledMessageAction(message)) return;
      tracker.click('view_withdrawn_click');
      if (isRoleRecallUnlocked(chatId, message.id)) {
        setState({ kind: 'shown', message });
      } else if (hasConfirmedPriceBefore()) {
        await paymentLock.run(() => payAndShow(message));
      } else {
        setState({ kind: 'asking', message });
        tracker.view('popup_window_view', { content_info: modalInfo });
      }
    },
    cancel(): void {
      // Do not close the modal during a payment, which cannot be cancelled.
      if (isPaying) return;
      tracker.click('popup_window_click', { content_info: { ...modalInfo, content: 'cancel' } });
      setState({ kind: 'closed' });
    },
    async confirm(): Promise<void> {
      if (state.kind !== 'asking') return;
      const { message } = state;
      tracker.click('popup_window_click', { content_info: { ...modalInfo, content: 'confirm' } });
      SyncStorage.note(STORAGE_KEYS.RECALLED_MESSAGE_RULE_NEVER_REMIND, 'true');
      await paymentLock.run(() => payAndShow(message));
    },
  };
}
