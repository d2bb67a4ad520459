import { useState, type Dispatch, type SetStateAction } from 'react';
import { useTranslation } from 'react-i18next';
import { getRoleRecalledUnlockCost, isRoleRecallPeeked, markRoleRecallUnlocked } from '@/ai';
import { showErrorToast } from '@/core/api';
import { useAssets } from '@/core/balance';
import { sendInOrderPerRecord } from '@/core/events';
import type { Contact, LocalMessage } from '@/model';
import { toast } from '@/platform/toast';
import { payToViewRecalledMessage } from './payToViewRecalledMessage';

export interface RecalledMessagePaymentInput {
  chatId: string;
  contact?: Contact;
  setMessages: Dispatch<SetStateAction<LocalMessage[]>>;
}

/** Lets the user pay to read messages that the role has recalled. */
export function useRecalledMessagePayment({
  chatId,
  contact,
  setMessages,
}: RecalledMessagePaymentInput) {
  const { t } = useTranslation();
  const { assets, refetch: refetchAssets } = useAssets({ disableFetch: true });
  const [isPaying, setIsPaying] = useState(false);

  /** Resolves to whether the payment was successful. If not, shows an error. */
  async function pay(
    message: LocalMessage,
    cid: string,
    toastHost?: { providerKey: string },
  ): Promise<boolean> {
    setIsPaying(true);
    try {
      // Send payments one after another, even if they belong to different chats.
      await sendInOrderPerRecord('payments for recalled messages', () =>
        payToViewRecalledMessage(chatId, cid, message),
      );
    } catch (error) {
      showErrorToast(error, t('查看失败，请稍后重试'), toastHost);
      return false;
    } finally {
      setIsPaying(false);
    }
    setMessages((messages) =>
      messages.map((shown) => (shown.id === message.id ? { ...shown, isPeeked: true } : shown)),
    );
    void refetchAssets();
    return true;
  }

  /**
   * Charges the user for a message. Resolves to whether the user may read the message. If not, shows
   * the reason in a toast. Never rejects.
   */
  async function unlock(
    message: LocalMessage,
    toastHost?: { providerKey: string },
  ): Promise<boolean> {
    const balance = assets?.asset.balance;
    // If the balance is unknown, try to pay anyway, since the server checks the balance, too.
    if (balance !== undefined && balance < getRoleRecalledUnlockCost()) {
      toast.error(t('Pirra余额不足'), { id: 'no-pirra-balance', ...toastHost });
      void refetchAssets();
      return false;
    }
    // Do not charge users again who have paid on another device. The balance check above applies to
    // them, too.
    if (isRoleRecallPeeked(chatId, message)) {
      markRoleRecallUnlocked(chatId, message.id);
      return true;
    }
    // The server does not know the chat yet.
    if (!contact?.cid) {
      toast.error(t('当前会话暂不可查看，请稍后重试'), toastHost);
      return false;
    }
    return pay(message, contact.cid, toastHost);
  }

  return { isPaying, unlock };
}
