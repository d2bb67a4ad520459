import { apiClient } from '@/core/api';
import { readStoredJson, STORAGE_KEYS, SyncStorage } from '@/core/state';

/** The account that waits to be joined with one of the sibling app at the next sign-in. */
export interface TascalRebindState {
  status: 'pending';
  code: string;
  sourceUserId: string;
}

export const verifyTascalCode = (code: string): Promise<unknown> =>
  apiClient.post('/v1/auth/bind/uid2/verify', { code });

/** The stored state, unless it is incomplete. */
export function getTascalRebindMigrationState(): TascalRebindState | null {
  const stored = readStoredJson<Partial<TascalRebindState> | null>(
    STORAGE_KEYS.TASCAL_REBIND_MIGRATION,
    null,
  );
  const isPending = stored?.status === 'pending' && !!stored.code && !!stored.sourceUserId;
  return isPending ? (stored as TascalRebindState) : null;
}

/** Joins the accounts, and answers the id of the one that asked for it. */
export async function verifyPendingTascalRebindMigration(): Promise<string | null> {
  const state = getTascalRebindMigrationState();
  if (!state) return null;
  await verifyTascalCode(state.code);
  SyncStorage.removeItem(STORAGE_KEYS.TASCAL_REBIND_MIGRATION);
  return state.sourceUserId;
}
