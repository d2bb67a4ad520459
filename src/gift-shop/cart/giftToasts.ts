import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';

const PAUSE_MS = 1000;

/** Texts that were shown a moment ago, and whether they were asked for again since. */
const resting = new Map<string, { isDue: boolean }>();

/** Shows a text at once, and once more after a pause in which it was asked for again. */
function showNowAndThen(kind: 'success' | 'error', text: string, id: string): void {
  const rest = resting.get(text);
  if (rest) {
    rest.isDue = true;
    return;
  }
  const pause = { isDue: false };
  resting.set(text, pause);
  toast[kind](text, { id });
  setTimeout(() => {
    resting.delete(text);
    if (pause.isDue) showNowAndThen(kind, text, id);
  }, PAUSE_MS);
}

export const showGiftAddedToast = (): void =>
  showNowAndThen('success', i18n.t('已加入购物车'), 'gift-added-toast');

export const showGiftWeeklyLimitToast = (): void =>
  showNowAndThen('error', i18n.t('该商品本周购买次数已达上限~'), 'gift-weekly-limit-toast');

export const showGiftCartLimitToast = (): void =>
  showNowAndThen('error', i18n.t('购物车内商品数量达到上限'), 'gift-cart-limit-toast');
