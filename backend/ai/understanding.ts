import { z } from 'zod';
import type { Context } from '../context';
import { notFound } from '../http/errors';
import { userRoute } from '../http/route';
import type { Route, UserRequest } from '../http/route';
import type { Locale } from '../http/texts';
import { readJob, startJob, startOnce } from './jobs';

/** The backend sees and hears nothing: these say what was sent, so that a role can take it up. */
const descriptions: Record<'image' | 'voice', Record<Locale, string>> = {
  image: {
    en: 'a photo that I took',
    'zh-TW': '我拍的一張照片',
    id: 'foto yang aku ambil',
    ja: '私が撮った写真',
    ko: '내가 찍은 사진',
  },
  voice: {
    en: 'I left you a voice message',
    'zh-TW': '我給你留了一段語音',
    id: 'Aku meninggalkan pesan suara untukmu',
    ja: 'ボイスメッセージを残したよ',
    ko: '음성 메시지를 남겼어',
  },
};

const fileShape = z.object({ key: z.string() });
const keyShape = z.object({ idempotencyKey: z.string().max(200).optional() });

export function understandingRoutes(context: Context): Route[] {
  const understand = (request: UserRequest, kind: 'image' | 'voice', key: string) => {
    const { idempotencyKey } = request.body(keyShape);
    const isOwn = context.db
      .prepare('SELECT 1 FROM files WHERE key = ? AND user_id = ?')
      .get(key, request.userId);
    if (!isOwn) throw notFound('FileNotFound');
    const completion = descriptions[kind][request.locale];
    return startOnce(context, request.userId, idempotencyKey, (id) =>
      startJob(context, request.userId, async () => ({ status: 'completed', completion }), { id }),
    );
  };
  const details = (request: UserRequest) =>
    readJob(context, request.userId, request.fields(z.object({ id: z.string() })).id);

  return [
    userRoute('POST', '/v1/ai/image/understand/async', (request) =>
      understand(request, 'image', request.body(z.object({ image: fileShape })).image.key),
    ),
    userRoute('GET', '/v1/ai/image/understand/details', details),
    userRoute('POST', '/v1/ai/chat/asr/async', (request) =>
      understand(request, 'voice', request.body(z.object({ audio: fileShape })).audio.key),
    ),
    userRoute('GET', '/v1/ai/chat/asr/details', details),
  ];
}
