import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';

const TOAST_THROTTLE_MS = 1000;

/**
 * The toasts that were shown in the last second, by text. `isRequestedAgain` means that the same
 * toast must be shown again after that second.
 */
const recentToastsByText = new Map<string, { isRequestedAgain: boolean }>();

/**
 * Shows a toast, but at most once per second for each text. If the same text was requested again in
 * the meantime, shows the toast again after that second.
 */
function showThrottledToast(kind: 'success' | 'error', text: string, id: string): void {
  const recentToast = recentToastsByText.get(text);
  if (recentToast) {
    recentToast.isRequestedAgain = true;
    return;
  }
  const shownToast = { isRequestedAgain: false };
  recentToastsByText.set(text, shownToast);
  toast[kind](text, { id });
  setTimeout(() => {
    recentToastsByText.delete(text);
    if (shownToast.isRequestedAgain) showThrottledToast(kind, text, id);
  }, TOAST_THROTTLE_MS);
}

export const showGiftAddedToast = (): void =>
  showThrottledToast('success', i18n.t('已加入购物车'), 'gift-added-toast');

export const showGiftWeeklyLimitToast = (): void =>
  showThrottledToast('error', i18n.t('该商品本周购买次数已达上限~'), 'gift-weekly-limit-toast');

export const showGiftCartLimitToast = (): void =>
  showThrottledToast('error', i18n.t('购物车内商品数量达到上限'), 'gift-cart-limit-toast');
