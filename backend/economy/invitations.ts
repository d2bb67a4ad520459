import { randomInt } from 'node:crypto';
import { z } from 'zod';
import type { BackendContext } from '../context';
import { ApiError } from '../http/errors';
import { createAuthenticatedRoute } from '../http/route';
import type { Route, UserRequest } from '../http/route';
import { addToBalance } from './balance';

/** The amount in Pirra (the app's currency) that the inviter and the invited user each receive. */
const INVITATION_REWARD = 100;

/** Characters for invite codes. Characters that look alike are excluded. */
const CODE_CHARACTERS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';

const createInviteCode = () =>
  Array.from({ length: 6 }, () => CODE_CHARACTERS[randomInt(CODE_CHARACTERS.length)]).join('');

export const createInvitationRoutes = (context: BackendContext): Route[] => [
  createAuthenticatedRoute('GET', '/v1/campaign/invitation/code', ({ userId }) => ({
    inviteCode: { inviteCode: getOrCreateInviteCode(context, userId) },
  })),
  createAuthenticatedRoute('GET', '/v1/campaign/invitation/stats', ({ userId }) => {
    const totalInvited = context.db
      .prepare('SELECT count(*) FROM invitations WHERE inviter_id = ?')
      .pluck()
      .get(userId) as number;
    return { stats: { totalInvited, totalRewardPoints: totalInvited * INVITATION_REWARD } };
  }),
  createAuthenticatedRoute('POST', '/v1/campaign/invitation/bind', (request) =>
    redeemInviteCode(context, request),
  ),
];

function getOrCreateInviteCode({ db }: BackendContext, userId: string): string {
  const find = db.prepare('SELECT code FROM invite_codes WHERE user_id = ?').pluck();
  const add = db.prepare('INSERT OR IGNORE INTO invite_codes (user_id, code) VALUES (?, ?)');
  // If another user already has this random code, nothing is inserted, so try the next code.
  while (!find.get(userId)) add.run(userId, createInviteCode());
  return find.get(userId) as string;
}

function redeemInviteCode(context: BackendContext, { body, userId }: UserRequest) {
  const { db, now } = context;
  const { inviteCode } = body(z.object({ inviteCode: z.string() }));
  const inviterId = db
    .prepare('SELECT user_id FROM invite_codes WHERE code = ?')
    .pluck()
    .get(inviteCode.trim().toUpperCase()) as string | undefined;
  const isUsed = db.prepare('SELECT 1 FROM invitations WHERE invitee_id = ?').get(userId);
  if (isUsed) throw new ApiError(400, 'AlreadyInvited', { toast: 'inviteCodeUsed' });
  if (!inviterId) throw new ApiError(400, 'InviteCodeNotFound', { toast: 'inviteCodeUnknown' });
  if (inviterId === userId) throw new ApiError(400, 'OwnInviteCode', { toast: 'inviteCodeOwn' });

  db.transaction(() => {
    db.prepare('INSERT INTO invitations (invitee_id, inviter_id, created_at) VALUES (?, ?, ?)').run(
      userId,
      inviterId,
      now(),
    );
    addToBalance(context, userId, '新用户奖励', INVITATION_REWARD);
    addToBalance(context, inviterId, '邀请奖励', INVITATION_REWARD);
  })();
  return { inviteeRewardPoints: INVITATION_REWARD };
}
