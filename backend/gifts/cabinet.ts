import type { GiftCabinetEntry } from '@/gift-shop/catalogue/records';
import type { RoleRow } from '../bots/bots';
import type { RoleFields } from '../bots/botRecord';
import type { BackendContext } from '../context';
import { storeFile } from '../files/storedFiles';
import { pagingParametersSchema, toPage } from '../http/paging';
import type { UserRequest } from '../http/route';
import type { SpeechSynthesizer } from '../speech/speechSynthesis';
import { getWavDurationSeconds } from '../speech/wavFile';
import { getRecipientRoleOrThrow, giftRecipientSchema } from './recipient';

/** Delay between a gift and the role's voice message about the gift. */
const THANK_YOU_VOICE_MESSAGE_DELAY_MS = 10_000;

const receivedGiftsQuerySchema = pagingParametersSchema.extend(giftRecipientSchema.shape);

interface ReceivedGiftRow {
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
export async function readReceivedGiftsPage(
  context: BackendContext,
  speak: SpeechSynthesizer,
  request: UserRequest,
) {
  const { loadMoreKey, limit, ...receiver } = request.fields(receivedGiftsQuerySchema);
  const bot = getRecipientRoleOrThrow(context, request.userId, receiver);
  const rows = context.db
    .prepare(
      `SELECT entry.*, idempotency_key
       FROM cabinet_entries AS entry JOIN gift_orders ON gift_orders.id = order_id
       WHERE bot_id = ? AND entry.id < ? ORDER BY entry.id DESC LIMIT ?`,
    )
    .all(bot.id, Number(loadMoreKey) || Number.MAX_SAFE_INTEGER, limit + 1) as ReceivedGiftRow[];
  const page = toPage(rows, limit, ({ id }) => String(id));
  const rowsWithVoice = await Promise.all(
    page.items.map((row) => addThankYouVoiceMessage(context, speak, bot, row)),
  );
  const entries = rowsWithVoice.map((row) => toGiftCabinetEntry(request.origin, row));
  return { entries, nextLoadMoreKey: page.hasMore ? page.loadMoreKey : undefined };
}

/**
 * Adds the role's voice message about a gift, unless the message already exists or the user gave
 * the gift less than `THANK_YOU_VOICE_MESSAGE_DELAY_MS` ago.
 */
async function addThankYouVoiceMessage(
  context: BackendContext,
  speak: SpeechSynthesizer,
  bot: RoleRow,
  row: ReceivedGiftRow,
): Promise<ReceivedGiftRow> {
  if (row.audio_key || row.gifted_at + THANK_YOU_VOICE_MESSAGE_DELAY_MS > context.now()) return row;
  const { voiceId, gender } = JSON.parse(bot.record) as RoleFields;
  const voice = voiceId || (gender === 'MALE' ? 'm001' : 'f003');
  const content = await speak({ text: row.heart_voice_text, voice }).catch(() => undefined);
  // If speech synthesis has failed, return the gift without a sound. The server tries again when
  // the user next opens the cabinet.
  if (!content) return row;
  const { key } = storeFile(context, bot.owner_id, 'MEDIA', { type: 'audio/wav', content });
  const duration = getWavDurationSeconds(content);
  context.db
    .prepare('UPDATE cabinet_entries SET audio_key = ?, audio_duration = ? WHERE id = ?')
    .run(key, duration, row.id);
  return { ...row, audio_key: key, audio_duration: duration };
}

const toGiftCabinetEntry = (origin: string, row: ReceivedGiftRow): GiftCabinetEntry => ({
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
