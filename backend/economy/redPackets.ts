import { randomInt, randomUUID } from 'node:crypto';
import { z } from 'zod';
import { createJobId } from '../ai/jobs';
import type { Context } from '../context';
import { ApiError } from '../http/errors';
import { userRoute } from '../http/route';
import type { Route, UserRequest } from '../http/route';
import type { Locale } from '../http/texts';
import { credit, creditUntil } from './balance';
import { endOfDay } from './days';

const dayMs = 24 * 60 * 60_000;

/** How long the money of a small luck can be spent. */
const luckyDays = 7;

/** "random" ones come with a reply by chance, "fixed" ones once for everybody. */
const activities = [
  { id: 'small-luck', type: 'random', amount: () => randomInt(5, 31), perDay: 3, isTimed: true },
  { id: 'first-chats', type: 'fixed', amount: () => 66, perDay: undefined, isTimed: false },
] as const;

const texts: Record<(typeof activities)[number]['id'], Record<Locale, [string, string]>> = {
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

const issueShape = z.object({
  redPacketId: z.string(),
  senderId: z.string().max(100),
  senderName: z.string().max(200).optional(),
  idempotencyKey: z.string().max(200).optional(),
});

export const redPacketRoutes = (context: Context): Route[] => [
  userRoute('GET', '/v1/campaign/redPacket/configs', () => ({
    items: activities.map(({ id, type }) => ({ id, type })),
  })),
  userRoute('POST', '/v1/campaign/redPacket/issue', (request) => issue(context, request)),
  userRoute('POST', '/v1/campaign/redPacket/claim', (request) => claim(context, request)),
];

function issue(context: Context, request: UserRequest) {
  const { db, now } = context;
  const { redPacketId, idempotencyKey, ...sender } = request.body(issueShape);
  const askedId = idempotencyKey && createJobId(request.userId, `red packet ${idempotencyKey}`);
  // An app that was closed before it could store its packet asks for it once more.
  const known =
    askedId && db.prepare('SELECT record FROM red_packets WHERE id = ?').pluck().get(askedId);
  if (known) return JSON.parse(known as string) as RedPacketRecord;
  const activity = activities.find(({ id }) => id === redPacketId);
  if (!activity) throw new ApiError(400, 'RedPacketNotFound', { code: 2601 });
  const since = activity.perDay ? new Date(now()).setHours(0, 0, 0, 0) : 0;
  const issued = db
    .prepare(
      `SELECT count(*) FROM red_packets
       WHERE user_id = ? AND activity_id = ? AND created_at >= ?`,
    )
    .pluck()
    .get(request.userId, activity.id, since) as number;
  const lostId = activity.type === 'fixed' && findLost(context, request.userId, activity.id);
  if (!lostId && issued >= (activity.perDay ?? 1)) {
    throw new ApiError(429, 'LimitReached', { code: 2603 });
  }

  const [redPacketName, blessing] = texts[activity.id][request.locale];
  const record = {
    id: lostId || askedId || randomUUID(),
    redPacketId: activity.id,
    redPacketName,
    blessing,
    amount: activity.amount(),
    type: activity.type,
    currencyType: activity.isTimed ? 'timed_pirra' : 'pirra',
    status: 'issued',
    ...sender,
    createdAt: new Date(now()).toISOString(),
    // Of money that expires, this is its own end. The packet has to be opened within a day.
    expireAt: new Date(
      activity.isTimed ? endOfDay(now() + luckyDays * dayMs) : now() + dayMs,
    ).toISOString(),
  };
  db.prepare(
    `INSERT OR REPLACE INTO red_packets (id, user_id, activity_id, record, created_at)
     VALUES (?, ?, ?, ?, ?)`,
  ).run(record.id, request.userId, activity.id, JSON.stringify(record), now());
  return record;
}

/**
 * A packet that is in none of the user's messages: the app never heard of it, or was closed before
 * it could store it. It is given anew.
 */
const findLost = ({ db }: Context, userId: string, activityId: string) =>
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

function claim(context: Context, request: UserRequest) {
  const { db, now } = context;
  const { recordId } = request.body(z.object({ recordId: z.string() }));
  const packet = db
    .prepare('SELECT record, created_at, claimed_at FROM red_packets WHERE id = ? AND user_id = ?')
    .get(recordId, request.userId) as
    { record: string; created_at: number; claimed_at: number | null } | undefined;
  if (!packet) throw new ApiError(404, 'RedPacketNotFound', { toast: 'redPacketGone' });
  if (packet.claimed_at) throw new ApiError(400, 'AlreadyClaimed', { code: 2602 });
  if (packet.created_at + dayMs <= now()) throw new ApiError(400, 'Expired', { code: 2606 });

  const record = JSON.parse(packet.record) as RedPacketRecord;
  db.transaction(() => {
    db.prepare('UPDATE red_packets SET claimed_at = ? WHERE id = ?').run(now(), recordId);
    // The app's bill list knows this form of title and translates it.
    const title = `${record.senderName ?? ''}给你发的红包（限时）`;
    const { amount, currencyType, expireAt } = record;
    if (currencyType === 'timed_pirra') {
      creditUntil(context, request.userId, title, amount, Date.parse(expireAt));
    } else credit(context, request.userId, title, amount);
  })();
  return { ...record, status: 'claimed', claimedAt: new Date(now()).toISOString() };
}
