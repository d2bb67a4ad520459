import { memoizeUntilSignOut } from '@/core/events';

/**
 * Returns the keys of the orders that `recoverPendingGiftOrders` skips in this session. They are
 * being placed or checked, or their gifts were passed to the chat, and must not be posted again.
 */
export const getOrdersSkippedByRecovery = memoizeUntilSignOut(() => new Set<string>());
