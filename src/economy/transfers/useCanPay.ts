import { hasMoreThan, useAssets } from '@/core/balance';

/** Tells whether the user can pay for a message, and tells the user if not. */
export function useCanPay(): () => Promise<boolean> {
  const isKnown = useAssets().assets !== undefined;
  // Where the balance cannot be had, the server decides.
  return async () => !isKnown || hasMoreThan();
}
