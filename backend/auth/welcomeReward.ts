import { z } from 'zod';
import type { BackendContext } from '../context';
import { addToBalance } from '../economy/balance';
import { createAuthenticatedRoute } from '../http/route';
import type { Route } from '../http/route';

const referralSchema = z
  .object({ utmSource: z.string().max(100), utmDescription: z.string().max(1000) })
  .partial();

/**
 * Credits a reward to users who report where they heard of the app. Each user gets the reward only
 * once.
 */
export const welcomeRewardRoute = (context: BackendContext): Route =>
  createAuthenticatedRoute('PATCH', '/v1/user/profile/utm', ({ body, userId }) => {
    if (!body(referralSchema).utmSource) return;
    const { changes } = context.db
      .prepare('INSERT OR IGNORE INTO welcome_rewards (user_id) VALUES (?)')
      .run(userId);
    if (changes > 0) addToBalance(context, userId, '新用户奖励', 100);
  });
