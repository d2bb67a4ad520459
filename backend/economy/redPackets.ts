import { randomInt, randomUUID } from 'node:crypto';
import { z } from 'zod';
import { createJobId } from '../ai/jobs';
import type { BackendContext } from '../context';
import { ApiError } from '../http/errors';
import { createAuthenticatedRoute } from '../http/route';
import type { Route, UserRequest } from '../http/route';
import type { Locale } from '../http/texts';
import { addExpiringBalance, addToBalance } from './balance';
import { getEndOfDay } from './days';

const DAY_MS = 24 * 60 * 60_000;

/**
 * The number of days until the money from a red packet (a gift from a role) expires. Only applies
 * to packets with `isTimed`.
 */
const RED_PACKET_MONEY_TTL_DAYS = 7;

/**
 * The kinds of red packets, which are gifts of currency from a role. A "random" packet may come
 * with any reply. Each user gets a "fixed" packet once.
 */
const redPacketCampaigns = [
  { id: 'small-luck', type: 'random', amount: () => randomInt(5, 31), perDay: 3, isTimed: true },
  { id: 'first-chats', type: 'fixed', amount: () => 66, perDay: undefined, isTimed: false },
] as const;

const redPacketTexts: Record<
  (typeof redPacketCampaigns)[number]['id'],
  Record<Locale, [string, string]>
> = {
  'small-luck': {
    en: ['A little luck', 'For you. Buy yourself something sweet.'],
    'zh-TW': ['小確幸紅包', '拿去買點甜的吧'],
    id: ['Hoki kecil', 'Buat kamu. Belilah sesuatu yang manis.'],
    ja: ['小さな幸せ', '甘いものでも買ってね。'],
    ko: ['작은 행운', '달콤한 거라도 사 먹어요.'],
  },
  'first-chats': {
    en: ['Glad we met', 'Thank you for finding me.'],
    'zh-TW': ['相遇紅包', '謝謝你找到我'],
    id: ['Salam kenal', 'Terima kasih sudah menemukanku.'],
    ja: ['出会えた記念', '見つけてくれてありがとう。'],
    ko: ['만나서 반가워요', '나를 찾아 줘서 고마워요.'],
  },
};

interface RedPacketRecord {
  amount: number;
  currencyType: 'pirra' | 'timed_pirra';
  expireAt: string;
  senderName?: string;
}

const redPacketRequestSchema = z.object({
  redPacketId: z.string(),
  senderId: z.string().max(100),
  senderName: z.string().max(200).optional(),
  idempotencyKey: z.string().max(200).optional(),
});

export const createRedPacketRoutes = (context: BackendContext): Route[] => [
  createAuthenticatedRoute('GET', '/v1/campaign/redPacket/configs', () => ({
    items: redPacketCampaigns.map(({ id, type }) => ({ id, type })),
  })),
  createAuthenticatedRoute('POST', '/v1/campaign/redPacket/issue', (request) =>
    issueRedPacket(context, request),
  ),
  createAuthenticatedRoute('POST', '/v1/campaign/redPacket/claim', (request) =>
    claimRedPacket(context, request),
  ),
];

function issueRedPacket(context: BackendContext, request: UserRequest) {
  const { db, now } = context;
  const { userId, locale } = request;
  const { redPacketId, idempotencyKey, ...sender } = request.body(redPacketRequestSchema);
  const requestedId = idempotencyKey
    ? createJobId(userId, `red packet ${idempotencyKey}`)
    : undefined;
  // If the app was closed before it could store the packet, it repeats the request and must get the
  // same packet.
  const issuedRecord = requestedId ? findRedPacketRecord(context, requestedId) : undefined;
  if (issuedRecord) return issuedRecord;

  const activity = redPacketCampaigns.find(({ id }) => id === redPacketId);
  if (!activity) throw new ApiError(400, 'RedPacketNotFound', { code: 2601 });
  const undeliveredId =
    activity.type === 'fixed'
      ? findUndeliveredRedPacketId(context, userId, activity.id)
      : undefined;
  if (!undeliveredId && isRedPacketLimitReached(context, userId, activity)) {
    throw new ApiError(429, 'LimitReached', { code: 2603 });
  }

  const [redPacketName, blessing] = redPacketTexts[activity.id][locale];
  // Every packet must be claimed within a day. For timed Pirra (currency that expires), `expiresAt`
  // is not this deadline, but the time when the Pirra expire.
  const expiresAt = activity.isTimed
    ? getEndOfDay(now() + RED_PACKET_MONEY_TTL_DAYS * DAY_MS)
    : now() + DAY_MS;
  const record = {
    id: undeliveredId ?? requestedId ?? randomUUID(),
    redPacketId: activity.id,
    redPacketName,
    blessing,
    amount: activity.amount(),
    type: activity.type,
    currencyType: activity.isTimed ? 'timed_pirra' : 'pirra',
    status: 'issued',
    ...sender,
    createdAt: new Date(now()).toISOString(),
    expireAt: new Date(expiresAt).toISOString(),
  };
  db.prepare(
    `INSERT OR REPLACE INTO red_packets (id, user_id, activity_id, record, created_at)
     VALUES (?, ?, ?, ?, ?)`,
  ).run(record.id, userId, activity.id, JSON.stringify(record), now());
  return record;
}

function findRedPacketRecord({ db }: BackendContext, id: string): RedPacketRecord | undefined {
  const record = db.prepare('SELECT record FROM red_packets WHERE id = ?').pluck().get(id);
  return record ? (JSON.parse(record as string) as RedPacketRecord) : undefined;
}

/**
 * Whether the user has received all red packets of this kind: the daily number of "random" packets,
 * or the only "fixed" packet.
 */
function isRedPacketLimitReached(
  { db, now }: BackendContext,
  userId: string,
  { id, perDay }: (typeof redPacketCampaigns)[number],
): boolean {
  const since = perDay ? new Date(now()).setHours(0, 0, 0, 0) : 0;
  const issuedCount = db
    .prepare(
      `SELECT count(*) FROM red_packets
       WHERE user_id = ? AND activity_id = ? AND created_at >= ?`,
    )
    .pluck()
    .get(userId, id, since) as number;
  return issuedCount >= (perDay ?? 1);
}

/**
 * Finds an unclaimed red packet that is missing from the user's chats, for example because the
 * server's response was lost. The user then receives the same red packet again.
 */
const findUndeliveredRedPacketId = ({ db }: BackendContext, userId: string, activityId: string) =>
  db
    .prepare(
      `SELECT id FROM red_packets
       WHERE user_id = :userId AND activity_id = :activityId AND claimed_at IS NULL
         AND id NOT IN (
           SELECT content ->> '$.id' FROM messages JOIN conversations USING (cid)
           WHERE user_id = :userId AND content ->> '$.type' = 'red_packet'
         )`,
    )
    .pluck()
    .get({ userId, activityId }) as string | undefined;

function claimRedPacket(context: BackendContext, request: UserRequest) {
  const { db, now } = context;
  const { recordId } = request.body(z.object({ recordId: z.string() }));
  const packet = db
    .prepare('SELECT record, created_at, claimed_at FROM red_packets WHERE id = ? AND user_id = ?')
    .get(recordId, request.userId) as
    { record: string; created_at: number; claimed_at: number | null } | undefined;
  if (!packet) throw new ApiError(404, 'RedPacketNotFound', { toast: 'redPacketGone' });
  if (packet.claimed_at) throw new ApiError(400, 'AlreadyClaimed', { code: 2602 });
  if (packet.created_at + DAY_MS <= now()) throw new ApiError(400, 'Expired', { code: 2606 });

  const record = JSON.parse(packet.record) as RedPacketRecord;
  db.transaction(() => {
    db.prepare('UPDATE red_packets SET claimed_at = ? WHERE id = ?').run(now(), recordId);
    // The title of the entry in the user's transaction history. The app recognizes this format, and
    // translates the title.
    const title = `${record.senderName ?? ''}给你发的红包（限时）`;
    const { amount, currencyType, expireAt } = record;
    if (currencyType === 'timed_pirra') {
      addExpiringBalance(context, request.userId, title, amount, Date.parse(expireAt));
    } else addToBalance(context, request.userId, title, amount);
  })();
  return { ...record, status: 'claimed', claimedAt: new Date(now()).toISOString() };
}
