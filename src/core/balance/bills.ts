import { apiClient } from '../api';

export enum BillDirection {
  Income = 'income',
  Outcome = 'outcome',
}

export enum BillType {
  CheckinReward = 'CHECKIN_REWARD',
  Consumption = 'CONSUMPTION',
  InvitationReward = 'INVITATION_REWARD',
  Recharge = 'RECHARGE',
  Refund = 'REFUND',
  SystemAdjustment = 'SYSTEM_ADJUSTMENT',
  SystemCompensation = 'SYSTEM_COMPENSATION',
  SystemGrant = 'SYSTEM_GRANT',
}

export interface BillRecord {
  id: string;
  title: string;
  /** Positive for income, negative for spending. */
  amount: number;
  createdAt: Date;
  updatedAt: Date;
}

export interface BalanceHistoryQuery {
  limit: number;
  /** The `loadMoreKey` from the response with the previous page. Missing for the first page. */
  loadMoreKey?: string;
  direction?: BillDirection;
}

interface BalanceHistoryPage<Item> {
  items: Item[];
  hasMore: boolean;
  loadMoreKey?: string;
}

type ServerBalanceHistoryEntry = Omit<BillRecord, 'createdAt' | 'updatedAt'> & {
  createdAt: string | number;
  updatedAt: string | number;
};

export async function getBillsList(
  query: BalanceHistoryQuery,
  signal?: AbortSignal,
): Promise<BalanceHistoryPage<BillRecord>> {
  const page = await apiClient.get<BalanceHistoryPage<ServerBalanceHistoryEntry>>(
    '/v1/bills/list',
    query,
    { signal },
  );
  const items = page.items.map((bill) => ({
    ...bill,
    createdAt: new Date(bill.createdAt),
    updatedAt: new Date(bill.updatedAt),
  }));
  return { ...page, items };
}
