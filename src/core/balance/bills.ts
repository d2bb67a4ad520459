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

export interface BillRecordQuery {
  limit: number;
  /** The `loadMoreKey` from the response with the previous page. Missing for the first page. */
  loadMoreKey?: string;
  direction?: BillDirection;
}

interface BillRecordPage<Item> {
  items: Item[];
  hasMore: boolean;
  loadMoreKey?: string;
}

type ServerBillRecord = Omit<BillRecord, 'createdAt' | 'updatedAt'> & {
  createdAt: string | number;
  updatedAt: string | number;
};

export async function getBillsList(
  query: BillRecordQuery,
  signal?: AbortSignal,
): Promise<BillRecordPage<BillRecord>> {
  const page = await apiClient.get<BillRecordPage<ServerBillRecord>>('/v1/bills/list', query, {
    signal,
  });
  const items = page.items.map((bill) => ({
    ...bill,
    createdAt: new Date(bill.createdAt),
    updatedAt: new Date(bill.updatedAt),
  }));
  return { ...page, items };
}
