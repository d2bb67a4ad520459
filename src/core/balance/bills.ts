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
  /** Above 0 it is income, otherwise spending. */
  amount: number;
  createdAt: Date;
  updatedAt: Date;
}

export interface BillsQuery {
  limit: number;
  /** Of the page before; absent for the first one. */
  loadMoreKey?: string;
  direction?: BillDirection;
}

interface BillsPage<Item> {
  items: Item[];
  hasMore: boolean;
  loadMoreKey?: string;
}

type SentBill = Omit<BillRecord, 'createdAt' | 'updatedAt'> & {
  createdAt: string | number;
  updatedAt: string | number;
};

export async function getBillsList(
  query: BillsQuery,
  signal?: AbortSignal,
): Promise<BillsPage<BillRecord>> {
  const page = await apiClient.get<BillsPage<SentBill>>('/v1/bills/list', query, { signal });
  const items = page.items.map((bill) => ({
    ...bill,
    createdAt: new Date(bill.createdAt),
    updatedAt: new Date(bill.updatedAt),
  }));
  return { ...page, items };
}
