import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { isRoleRecallUnlocked } from '@/ai';
import { memoizeUntilSignOut } from '@/core/events';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { LocalMessage } from '@/model';
import { MODAL_TOAST_PROVIDER_KEY } from '@/platform/toast';
import { parseRoleRecalledMessageAction } from '@/store/sync';
import { useScreenTaskStarter } from '@/ui/kit';
import { createModalTracker, trackPress, type AnalyticsPageInfo } from './modalTracker';
import {
  useRecalledMessagePayment,
  type RecalledMessagePaymentInput,
} from './useRecalledMessagePayment';

type RecalledMessageViewerState =
  | { kind: 'closed' }
  /** A modal asks the user to confirm the price. It stays open during the payment. */
  | { kind: 'asking'; message: LocalMessage }
  | { kind: 'shown'; message: LocalMessage };

/**
 * Ids of the chats in which a payment is in progress. Prevents a second payment in the same chat, for
 * example after a double press.
 */
const getPayingChatIds = memoizeUntilSignOut(() => new Set<string>());

const hasConfirmedPriceBefore = () =>
  SyncStorage.getItem(STORAGE_KEYS.RECALLED_MESSAGE_RULE_NEVER_REMIND) === 'true';

export interface RecalledMessageViewerInput extends RecalledMessagePaymentInput {
  page?: AnalyticsPageInfo;
}

/**
 * Opens messages that the role has recalled. The user pays once for each message. The first time, a
 * modal asks the user to confirm the price.
 */
export function useRecalledMessageViewer({ page, ...paymentInput }: RecalledMessageViewerInput) {
  const { t } = useTranslation();
  const startScreenTask = useScreenTaskStarter();
  const { isPaying, unlock } = useRecalledMessagePayment(paymentInput);
  const [state, setState] = useState<RecalledMessageViewerState>({ kind: 'closed' });
  const isAsking = state.kind === 'asking';
  const title = t('抓到一条撤回消息~');
  const tracker = createModalTracker(page, { id: 'view_withdrawn', title });

  async function unlockAndShow(message: LocalMessage): Promise<void> {
    const { chatId } = paymentInput;
    const payingChatIds = getPayingChatIds();
    if (payingChatIds.has(chatId)) return;
    payingChatIds.add(chatId);
    try {
      const { isStillCurrent } = startScreenTask();
      // The open modal covers the toasts of the screen behind it, so show them in the modal.
      const toastHost = isAsking ? { providerKey: MODAL_TOAST_PROVIDER_KEY } : undefined;
      const isUnlocked = await unlock(message, toastHost);
      if (isUnlocked && isStillCurrent()) setState({ kind: 'shown', message });
    } finally {
      payingChatIds.delete(chatId);
    }
  }

  return {
    isAsking,
    isPaying,
    title,
    shown: state.kind === 'shown' ? state.message : undefined,
    async open(message: LocalMessage): Promise<void> {
      if (!parseRoleRecalledMessageAction(message)) return;
      trackPress(page, 'view_withdrawn_click');
      if (isRoleRecallUnlocked(paymentInput.chatId, message.id)) {
        setState({ kind: 'shown', message });
      } else if (hasConfirmedPriceBefore()) {
        await unlockAndShow(message);
      } else {
        setState({ kind: 'asking', message });
        tracker.trackOpening();
      }
    },
    async confirmPrice(): Promise<void> {
      if (state.kind !== 'asking') return;
      tracker.trackButton('confirm');
      SyncStorage.trySetItem(STORAGE_KEYS.RECALLED_MESSAGE_RULE_NEVER_REMIND, 'true');
      await unlockAndShow(state.message);
    },
    declinePrice(): void {
      // Do not close the modal during a payment, which cannot be cancelled.
      if (isPaying) return;
      tracker.trackButton('cancel');
      setState({ kind: 'closed' });
    },
    closeMessage: () => setState({ kind: 'closed' }),
  };
}
