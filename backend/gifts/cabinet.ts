import type { GiftCabinetEntry } from '@/gift-shop/catalogue/records';
import type { BotRow } from '../bots/bots';
import type { BotFields } from '../bots/botRecord';
import type { Context } from '../context';
import { storeObject } from '../files/objects';
import { pageShape, toPage } from '../http/paging';
import type { UserRequest } from '../http/route';
import type { Speak } from '../speech/speechServer';
import { getWaveLength } from '../speech/wave';
import { receiverShape, requireReceiver } from './receiver';

/** How long after the gift the role's voice message appears. */
const recordingMs = 10_000;

const pageOfCabinetShape = pageShape.extend(receiverShape.shape);

interface EntryRow {
  id: number;
  order_id: string;
  idempotency_key: string;
  product_code: string;
  gifted_at: number;
  heart_voice_text: string;
  audio_key: string | null;
  audio_duration: number | null;
}

/** Returns a page of the gifts that a role has received, newest first. */
export async function readCabinet(context: Context, speak: Speak, request: UserRequest) {
  const { loadMoreKey, limit, ...receiver } = request.fields(pageOfCabinetShape);
  const bot = requireReceiver(context, request.userId, receiver);
  const rows = context.db
    .prepare(
      `SELECT entry.*, idempotency_key
       FROM cabinet_entries AS entry JOIN gift_orders ON gift_orders.id = order_id
       WHERE bot_id = ? AND entry.id < ? ORDER BY entry.id DESC LIMIT ?`,
    )
    .all(bot.id, Number(loadMoreKey) || Number.MAX_SAFE_INTEGER, limit + 1) as EntryRow[];
  const page = toPage(rows, limit, ({ id }) => String(id));
  const voiced = await Promise.all(page.items.map((row) => giveVoice(context, speak, bot, row)));
  const entries = voiced.map((row) => toEntry(request.origin, row));
  return { entries, nextLoadMoreKey: page.hasMore ? page.loadMoreKey : undefined };
}

/** Creates the voice message when the cabinet is first opened after the delay. */
async function giveVoice(
  context: Context,
  speak: Speak,
  bot: BotRow,
  row: EntryRow,
): Promise<EntryRow> {
  if (row.audio_key || row.gifted_at + recordingMs > context.now()) return row;
  const { voiceId, gender } = JSON.parse(bot.record) as BotFields;
  const voice = voiceId || (gender === 'MALE' ? 'm001' : 'f003');
  const content = await speak({ text: row.heart_voice_text, voice }).catch(() => undefined);
  // Opening the cabinet again will retry.
  if (!content) return row;
  const { key } = storeObject(context, bot.owner_id, 'MEDIA', { type: 'audio/wav', content });
  const duration = getWaveLength(content);
  context.db
    .prepare('UPDATE cabinet_entries SET audio_key = ?, audio_duration = ? WHERE id = ?')
    .run(key, duration, row.id);
  return { ...row, audio_key: key, audio_duration: duration };
}

const toEntry = (origin: string, row: EntryRow): GiftCabinetEntry => ({
  id: String(row.id),
  orderId: row.order_id,
  idempotencyKey: row.idempotency_key,
  giftedAt: row.gifted_at,
  productCode: row.product_code,
  heartVoiceText: row.heart_voice_text,
  voiceStatus: row.audio_key ? 'ready' : 'pending',
  heartVoiceAudio: row.audio_key
    ? {
        audioUrl: `${origin}/storage/${row.audio_key}`,
        audioDuration: row.audio_duration ?? undefined,
      }
    : undefined,
});
