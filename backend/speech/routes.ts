/*
 * Turns a user's text into a voice message. The POST route charges the user and starts a job that
 * moderates the text, synthesizes it, stores the WAV file under a random key and completes with
 * its URL. The client polls the details route with the job's id, then loads the sound from the
 * public storage route or asks for its duration. Both of these read the disk through the same name
 * check.
 */
import { createHash, randomBytes } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { z } from 'zod';
import type { AiJobResult } from '../ai/chatJob';
import { getOrStartJob, readJob, startJob } from '../ai/jobs';
import { checkText } from '../ai/moderation';
import type { BackendContext } from '../context';
import { charge, requireSufficientBalance } from '../economy/balance';
import { notFound } from '../http/errors';
import { createAuthenticatedRoute, createPublicRoute, FileResponse } from '../http/route';
import type { Route } from '../http/route';
import { createSpeechSynthesizer } from './speechSynthesis';
import type { SpeechSynthesizer } from './speechSynthesis';
import { getWavDurationSeconds } from './wavFile';

const VOICE_MESSAGE_PRICE = 1;
const SPEECH_FOLDER = 'tascal/tts';

const speechSchema = z.object({
  model: z.string().max(200).optional(),
  text: z.string().trim().min(1).max(5000),
  voice: z.string().min(1).max(200),
  idempotencyKey: z.string().max(200).optional(),
});

/**
 * Stores a sound and returns its key. Anyone who knows the key can load the sound, so keys must not
 * be guessable.
 */
function storeSound({ db, filesDir }: BackendContext, userId: string, sound: Buffer): string {
  // The 16 random bytes become 32 hex digits, the exact form that `readSoundFile` accepts, so the
  // two must change together.
  const key = `${SPEECH_FOLDER}/${randomBytes(16).toString('hex')}.wav`;
  mkdirSync(join(filesDir, SPEECH_FOLDER), { recursive: true });
  writeFileSync(join(filesDir, key), sound);
  const hash = createHash('sha256').update(sound).digest('hex');
  db.prepare('INSERT INTO files (key, user_id, hash, size) VALUES (?, ?, ?, ?)').run(
    key,
    userId,
    hash,
    sound.length,
  );
  return key;
}

function readSoundFile({ filesDir }: BackendContext, name = ''): Buffer {
  const path = join(filesDir, SPEECH_FOLDER, name);
  // The pattern runs first, so a name with slashes or dots such as `../x` never reaches the disk.
  // A missing name becomes an empty text and gets the same 404 as an unknown file.
  if (!/^[0-9a-f]{32}\.wav$/.test(name) || !existsSync(path)) throw notFound('FileNotFound');
  return readFileSync(path);
}

export const createSpeechRoutes = (
  context: BackendContext,
  speak: SpeechSynthesizer = createSpeechSynthesizer(process.env),
): Route[] => [
  createAuthenticatedRoute('POST', '/v1/ai/chat/tts/async', (request) => {
    const { userId, origin } = request;
    const speech = request.body(speechSchema);
    const synthesize = async (): Promise<AiJobResult> => {
      if (!checkText(speech.text).isApproved) return { status: 'rejected' };
      const sound = await speak(speech);
      // The database can close while the synthesis is awaited. Checking here, before `storeSound`,
      // avoids writing a file whose row could not be inserted.
      if (!context.db.open) return { status: 'failed' };
      const completion = `${origin}/storage/${storeSound(context, userId, sound)}`;
      return { status: 'completed', completion };
    };
    // The callback holds the balance check and the charge, so a repeated key that finds its
    // earlier job does not pay twice. The bill goes to the job along with its id.
    return getOrStartJob(context, userId, speech.idempotencyKey, (id) => {
      requireSufficientBalance(context, userId, VOICE_MESSAGE_PRICE);
      const bill = charge(context, userId, '单聊-语音消息', VOICE_MESSAGE_PRICE);
      return startJob(context, userId, synthesize, { bill, id });
    });
  }),
  createAuthenticatedRoute('GET', '/v1/ai/chat/tts/details', (request) =>
    readJob(context, request.userId, request.fields(z.object({ id: z.string() })).id),
  ),
  createAuthenticatedRoute('GET', '/v1/ai/chat/tts/estimate-duration', (request) => {
    const { key } = request.fields(z.object({ key: z.string() }));
    // Only the part after the last slash counts, so a full key and a bare file name give the same
    // result.
    return { duration: getWavDurationSeconds(readSoundFile(context, key.split('/').pop())) };
  }),
  createPublicRoute('GET', `/storage/${SPEECH_FOLDER}/:name`, ({ params }) => {
    return new FileResponse(readSoundFile(context, params.name), {
      'content-type': 'audio/wav',
      'cache-control': 'public, max-age=31536000, immutable',
      'x-content-type-options': 'nosniff',
    });
  }),
];
