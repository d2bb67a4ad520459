import { router } from 'expo-router';
import { useRef } from 'react';

const PAUSE_MS = 1000;

/** The ways out of the shop. After one was taken, none opens for a second. */
export function useShopDoors(contactId?: string) {
  const lastLeft = useRef(-Infinity);
  const params = contactId ? { contactId } : undefined;
  const leave = (pathname: string, options: { params?: object; before?: () => void }) => {
    const now = performance.now();
    if (now - lastLeft.current < PAUSE_MS) return;
    lastLeft.current = now;
    options.before?.();
    router.push({ pathname, params: options.params } as never);
  };
  return {
    goToCart: () => leave('/gift-shop/cart', { params }),
    goToCabinet: (before: () => void) => leave('/gift-shop/cabinet', { params, before }),
    goToWallet: () => leave('/more/assets', {}),
  };
}
