import { z } from 'zod';
import type { BackendContext } from '../context';
import { notFound } from '../http/errors';
import { createAuthenticatedRoute } from '../http/route';
import type { Route, UserRequest } from '../http/route';
import type { Locale } from '../http/texts';
import type { AiJobResult } from './chatJob';
import { getOrStartJob, readJob, startJob } from './jobs';

/**
 * Fixed descriptions for images and voice messages, because this backend cannot recognize their
 * content.
 */
const MEDIA_DESCRIPTIONS: Record<'image' | 'voice', Record<Locale, string>> = {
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

const fileSchema = z.object({ key: z.string() });
const idempotencyKeySchema = z.object({ idempotencyKey: z.string().max(200).optional() });

export function createMediaRecognitionRoutes(context: BackendContext): Route[] {
  const startRecognition = (request: UserRequest, kind: 'image' | 'voice', key: string) => {
    const { idempotencyKey } = request.body(idempotencyKeySchema);
    const isOwn = context.db
      .prepare('SELECT 1 FROM files WHERE key = ? AND user_id = ?')
      .get(key, request.userId);
    if (!isOwn) throw notFound('FileNotFound');
    const completion = MEDIA_DESCRIPTIONS[kind][request.locale];
    const work = async (): Promise<AiJobResult> => ({ status: 'completed', completion });
    return getOrStartJob(context, request.userId, idempotencyKey, (id) =>
      startJob(context, request.userId, work, { id }),
    );
  };
  const readDetails = (request: UserRequest) =>
    readJob(context, request.userId, request.fields(z.object({ id: z.string() })).id);

  return [
    createAuthenticatedRoute('POST', '/v1/ai/image/understand/async', (request) =>
      startRecognition(request, 'image', request.body(z.object({ image: fileSchema })).image.key),
    ),
    createAuthenticatedRoute('GET', '/v1/ai/image/understand/details', readDetails),
    createAuthenticatedRoute('POST', '/v1/ai/chat/asr/async', (request) =>
      startRecognition(request, 'voice', request.body(z.object({ audio: fileSchema })).audio.key),
    ),
    createAuthenticatedRoute('GET', '/v1/ai/chat/asr/details', readDetails),
  ];
}
