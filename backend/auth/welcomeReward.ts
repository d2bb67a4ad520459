import { z } from 'zod';
import type { Context } from '../context';
import { credit } from '../economy/balance';
import { userRoute } from '../http/route';
import type { Route } from '../http/route';

const TITLE = '新用户奖励';
const AMOUNT = 100;

const sourceShape = z
  .object({ utmSource: z.string().max(100), utmDescription: z.string().max(1000) })
  .partial();

/** Who tells where they heard of the app gets some currency for it, however often they tell. */
export const welcomeRewardRoute = (context: Context): Route =>
  userRoute('PATCH', '/v1/user/profile/utm', ({ body, userId }) => {
    if (!body(sourceShape).utmSource) return;
    const hadReward = context.db
      .prepare('SELECT 1 FROM bills WHERE user_id = ? AND title = ?')
      .get(userId, TITLE);
    if (!hadReward) credit(context, userId, TITLE, AMOUNT);
  });
