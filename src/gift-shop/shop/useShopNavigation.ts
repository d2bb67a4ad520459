import { router } from 'expo-router';
import { useRef } from 'react';

const MIN_NAVIGATION_INTERVAL_MS = 1000;

/**
 * Returns functions that open other screens from the shop. After a double press, only one screen
 * opens.
 */
export function useShopNavigation(contactId?: string) {
  const lastOpenedAt = useRef(-Infinity);
  const params = contactId ? { contactId } : undefined;

  const runThrottled = (navigate: () => void) => {
    const now = performance.now();
    if (now - lastOpenedAt.current < MIN_NAVIGATION_INTERVAL_MS) return;
    lastOpenedAt.current = now;
    navigate();
  };
  return {
    goToCart: () => runThrottled(() => router.push({ pathname: '/gift-shop/cart', params })),
    /** Calls `onBeforeOpen` and opens the cabinet. A double press does this only once. */
    goToCabinet: (onBeforeOpen: () => void) =>
      runThrottled(() => {
        onBeforeOpen();
        router.push({ pathname: '/gift-shop/cabinet', params });
      }),
    goToWallet: () => runThrottled(() => router.push('/more/assets')),
  };
}
