import { z } from 'zod';
import type { BackendContext } from '../context';
import { deleteUnusedFile } from '../files/deleteUnusedFile';
import { ApiError, badRequest, notFound } from '../http/errors';
import { pagingParametersSchema, toPage } from '../http/paging';
import { createAuthenticatedRoute } from '../http/route';
import type { Route, UserRequest } from '../http/route';
import { translateText } from '../http/texts';

const CLONING_DURATION_MS = 5000;
const MAX_CLONED_VOICES = 20;

const titleSchema = z.string().trim().min(1).max(20);
const voiceIdSchema = z.object({ id: z.string() });

interface VoiceRow {
  id: number;
  file_key: string;
  file_name: string;
  created_at: number;
  title: string | null;
}

/** The id of the voice in requests for speech. */
const toVoiceId = ({ id }: VoiceRow) => `cloned-${id}`;

/**
 * Returns the step that should fail, for testing. The name of the file contains the step, as in
 * "fail-clone".
 */
const getSimulatedCloningFailure = (fileName: string) =>
  /fail-(upload|clone|preview)/.exec(fileName)?.[1];

/**
 * Simulates the cloning of voices from users' recordings. This server cannot clone voices, so the
 * preview is the recording itself, and roles speak with a different voice.
 */
export function createVoiceRoutes(context: BackendContext): Route[] {
  const { db, now } = context;

  const findVoice = ({ userId }: UserRequest, id: string): VoiceRow => {
    const row = db
      .prepare(
        `SELECT cloned_voices.*, files.name AS file_name
         FROM cloned_voices JOIN files ON files.key = file_key
         WHERE cloned_voices.id = ? AND cloned_voices.user_id = ?`,
      )
      .get(Number(id), userId);
    if (!row) throw notFound('VoiceNotFound');
    return row as VoiceRow;
  };
  const findProfile = (request: UserRequest): VoiceRow => {
    const voice = findVoice(request, request.params.id ?? '');
    if (voice.title === null) throw notFound('VoiceNotFound');
    return voice;
  };
  const countProfiles = (userId: string) =>
    db
      .prepare('SELECT count(*) FROM cloned_voices WHERE user_id = ? AND title IS NOT NULL')
      .pluck()
      .get(userId) as number;

  const isStillRunning = ({ created_at: createdAt, file_name: name }: VoiceRow) =>
    name.includes('never') || now() < createdAt + CLONING_DURATION_MS;
  const getPreviewAddress = ({ origin }: UserRequest, { file_key: key }: VoiceRow) =>
    `${origin}/storage/${key}`;

  return [
    createAuthenticatedRoute('POST', '/v1/voice-clone-jobs/upload/async', ({ body, userId }) => {
      const { key } = body(z.object({ fileInfo: z.object({ key: z.string() }) })).fileInfo;
      const isOwn = db.prepare('SELECT 1 FROM files WHERE key = ? AND user_id = ?');
      if (!isOwn.get(key, userId)) throw notFound('FileNotFound');
      const { lastInsertRowid } = db
        .prepare('INSERT INTO cloned_voices (user_id, file_key, created_at) VALUES (?, ?, ?)')
        .run(userId, key, now());
      return { id: String(lastInsertRowid) };
    }),
    createAuthenticatedRoute('GET', '/v1/voice-clone-jobs/details', (request) => {
      const voice = findVoice(request, request.fields(voiceIdSchema).id);
      if (isStillRunning(voice)) return {};
      const stage = getSimulatedCloningFailure(voice.file_name);
      if (stage)
        return { error: { stage, message: translateText(request.locale, 'noVoiceHeard') } };
      return { voiceId: toVoiceId(voice), previewAudioUrl: getPreviewAddress(request, voice) };
    }),

    createAuthenticatedRoute('GET', '/v1/voice-profiles/stats', ({ userId }) => {
      const currentCount = countProfiles(userId);
      return { availableCount: MAX_CLONED_VOICES - currentCount, currentCount };
    }),
    createAuthenticatedRoute('GET', '/v1/voice-profiles', (request) => {
      const { limit, loadMoreKey } = request.fields(pagingParametersSchema);
      const rows = db
        .prepare(
          `SELECT * FROM cloned_voices WHERE user_id = ? AND title IS NOT NULL AND id < ?
           ORDER BY id DESC LIMIT ?`,
        )
        .all(
          request.userId,
          Number(loadMoreKey) || Number.MAX_SAFE_INTEGER,
          limit + 1,
        ) as VoiceRow[];
      const { items, loadMoreKey: next } = toPage(rows, limit, (last) => String(last.id));
      return { profiles: items.map((row) => toProfile(request, row)), loadMoreKey: next };
    }),
    createAuthenticatedRoute('POST', '/v1/voice-profiles', (request) => {
      const { jobId, title } = request.body(z.object({ jobId: z.string(), title: titleSchema }));
      const voice = findVoice(request, jobId);
      const isReady = !isStillRunning(voice) && !getSimulatedCloningFailure(voice.file_name);
      if (!isReady || voice.title !== null) throw badRequest('JobNotUsable');
      if (countProfiles(request.userId) >= MAX_CLONED_VOICES) {
        throw new ApiError(400, 'NoVoiceCards', { toast: 'voiceCardsUsed' });
      }
      setTitle(voice, title);
      return toProfile(request, { ...voice, title });
    }),
    createAuthenticatedRoute('PATCH', '/v1/voice-profiles/:id', (request) => {
      const { title } = request.body(z.object({ title: titleSchema }));
      setTitle(findProfile(request), title);
    }),
    createAuthenticatedRoute('DELETE', '/v1/voice-profiles/:id', (request) => {
      const voice = findProfile(request);
      db.transaction(() => {
        db.prepare('DELETE FROM cloned_voices WHERE id = ?').run(voice.id);
        removeVoiceFromBots(request.userId, toVoiceId(voice));
      })();
      deleteUnusedFile(context, request.userId, voice.file_key);
    }),
  ];

  function setTitle({ id }: VoiceRow, title: string) {
    db.prepare('UPDATE cloned_voices SET title = ? WHERE id = ?').run(title, id);
  }

  /**
   * Turns off speech for all roles that use this voice. The app does this as well, but may be
   * closed before it has finished.
   */
  function removeVoiceFromBots(userId: string, voiceId: string) {
    db.prepare(
      `UPDATE bots SET record = json_set(record, '$.voiceId', '', '$.voiceFrequency', 'never')
       WHERE owner_id = ? AND record ->> 'voiceId' = ?`,
    ).run(userId, voiceId);
  }

  function toProfile(request: UserRequest, voice: VoiceRow) {
    return {
      id: String(voice.id),
      voiceId: toVoiceId(voice),
      title: voice.title,
      previewAudioUrl: getPreviewAddress(request, voice),
    };
  }
}
