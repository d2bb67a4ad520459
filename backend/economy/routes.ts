import { z } from 'zod';
import type { AssetsDetail } from '@/core/balance';
import { refundUndeliveredAiJobs } from '../ai/jobs';
import type { BackendContext } from '../context';
import { pagingParametersSchema, toPage } from '../http/paging';
import { createAuthenticatedRoute } from '../http/route';
import type { Route } from '../http/route';
import { readBalance, readExpiringBalance, removeExpiredBalance } from './balance';
import { readCallMinutes } from './callMinutes';

const balanceHistoryQuerySchema = pagingParametersSchema.extend({
  direction: z.enum(['income', 'outcome']).optional(),
});

interface BalanceChangeRow {
  id: number;
  title: string;
  amount: number;
  created_at: number;
}

export const createEconomyRoutes = (context: BackendContext): Route[] => [
  createAuthenticatedRoute('GET', '/v1/assets/detail', ({ userId }): AssetsDetail => {
    refundUndeliveredAiJobs(context, userId);
    const balance = readBalance(context, userId);
    const { amount: timedBalance, expiresAt } = readExpiringBalance(context, userId);
    return {
      asset: {
        // Exclude the timed balance, because the app adds `timedBalance` to this value.
        balance: balance - timedBalance,
        timedBalance,
        timedBalanceExpireAt: expiresAt ? new Date(expiresAt).toISOString() : undefined,
        ...readCallMinutes(context, userId),
      },
    };
  }),
  createAuthenticatedRoute('GET', '/v1/bills/list', (request) => {
    const { limit, loadMoreKey, direction } = request.fields(balanceHistoryQuerySchema);
    removeExpiredBalance(context, request.userId);
    const rows = context.db
      .prepare(
        `SELECT id, title, amount, created_at FROM bills
         WHERE user_id = :userId AND id < :before
           AND (:direction IS NULL OR (amount > 0) = (:direction = 'income'))
         ORDER BY id DESC LIMIT :limit`,
      )
      .all({
        userId: request.userId,
        before: Number(loadMoreKey) || Number.MAX_SAFE_INTEGER,
        direction: direction ?? null,
        limit: limit + 1,
      }) as BalanceChangeRow[];
    const { items, ...page } = toPage(rows, limit, (last) => String(last.id));
    return { items: items.map(convertBalanceChangeForApp), ...page };
  }),
];

const convertBalanceChangeForApp = ({
  id,
  title,
  amount,
  created_at: createdAt,
}: BalanceChangeRow) => ({
  id: String(id),
  title,
  amount,
  createdAt: new Date(createdAt).toISOString(),
  updatedAt: new Date(createdAt).toISOString(),
});
