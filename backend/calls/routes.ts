/*
 * Defines the HTTP routes by which a signed-in user starts, stops and keeps up a call, lets the
 * role speak, and reads the session and its transcripts. The handlers keep no state of their own:
 * `calls` holds the active calls and finds them by user. Requests that act on a running call also
 * name it by `id` or `sessionId`, which must match the user's call. Sounds come from a public
 * route, which finds them by the id in the path alone.
 */
import { z } from 'zod';
import type { AiConversationSession } from '@/call/session/aiConversationApi';
import type { RoleFields } from '../bots/botRecord';
import { findRole } from '../bots/bots';
import type { BackendContext } from '../context';
import { ApiError, notFound } from '../http/errors';
import { createAuthenticatedRoute, createPublicRoute, FileResponse } from '../http/route';
import type { Route } from '../http/route';
import { callEndReasons } from './Call';
import type { ActiveCalls } from './ActiveCalls';

const callStartSchema = z.object({
  botId: z.string(),
  voiceId: z.string().max(200).optional(),
  llmConfig: z.object({
    systemPrompt: z.string(),
    userMessages: z.array(
      z.object({ role: z.enum(['system', 'user', 'assistant']), content: z.string() }),
    ),
  }),
});

/** The language of roles without a language setting. */
const DEFAULT_ROLE_LANGUAGE = 'zh-TW';

export function createCallRoutes(context: BackendContext, calls: ActiveCalls): Route[] {
  /** Returns the user's active call. Throws if the request names another call. */
  const getActiveCallOrThrow = (userId: string, name: 'id' | 'sessionId', value?: string) => {
    const call = calls.findByUser(userId);
    // The lookup goes by the signed-in user, so the id of another user's call gives the same
    // `CallNotFound` as having no call at all.
    if (!call || call.session[name] !== value) throw notFound('CallNotFound');
    return call;
  };

  return [
    createAuthenticatedRoute(
      'POST',
      '/v1/ai-conversation/start',
      (request): AiConversationSession => {
        const { userId } = request;
        const { botId, voiceId, llmConfig } = request.body(callStartSchema);
        const bot = findRole(context, botId);
        // For an unknown `botId`, `bot?.owner_id` is `undefined` and differs from `userId`. The
        // first test thus covers a missing role too, and `bot.deleted` is read only when there is
        // one.
        if (bot?.owner_id !== userId || bot.deleted) {
          throw new ApiError(400, 'RoleNotCallable', { toast: 'roleNotCallable' });
        }
        const { languageCode, gender } = JSON.parse(bot.record) as RoleFields;
        // Only the part before the hyphen is passed on as the language: 'en-US' gives 'en', and a
        // role without a language gets 'zh' from 'zh-TW'. `||` rather than `??` makes an empty
        // `voiceId` count as no choice, so the gender then picks the voice.
        const { session } = calls.start(userId, {
          language: (languageCode || DEFAULT_ROLE_LANGUAGE).split('-')[0] ?? '',
          voice: voiceId || (gender === 'MALE' ? 'm001' : 'f001'),
          prompt: [{ role: 'system', content: llmConfig.systemPrompt }, ...llmConfig.userMessages],
        });
        return session;
      },
    ),
    createAuthenticatedRoute('POST', '/v1/ai-conversation/stop', ({ body, userId }) => {
      const { id } = body(z.object({ id: z.string() }));
      const call = calls.findByUser(userId);
      // If the call has already ended, there is nothing to do, and the request still succeeds.
      if (call?.session.id === id) call.end(callEndReasons.byUser);
    }),
    createAuthenticatedRoute('POST', '/v1/ai-conversation/heartbeat', ({ body, userId }) => {
      const call = getActiveCallOrThrow(userId, 'id', body(z.object({ id: z.string() })).id);
      return { remainingCallMinutes: call.meter.chargeMinutes() };
    }),
    createAuthenticatedRoute('POST', '/v1/ai-conversation/speak', ({ body, userId }) => {
      // Trimming comes first, so blank text is refused and the limit of 5000 applies to the
      // trimmed text.
      const shape = z.object({ sessionId: z.string(), text: z.string().trim().min(1).max(5000) });
      const { sessionId, text } = body(shape);
      getActiveCallOrThrow(userId, 'sessionId', sessionId).agent.say(text);
    }),
    createAuthenticatedRoute(
      'GET',
      '/v1/ai-conversation/session',
      ({ userId }) => calls.findByUser(userId)?.session,
    ),
    createAuthenticatedRoute(
      'GET',
      '/v1/ai-conversation/session/:id/transcripts',
      ({ params, userId }) => ({
        transcripts: getActiveCallOrThrow(userId, 'sessionId', params.id).agent.dialogue,
      }),
    ),
    createPublicRoute('GET', '/v1/ai-conversation/sounds/:id', ({ params }) => {
      const sound = calls.findSound(params.id ?? '');
      if (!sound) throw notFound('FileNotFound');
      return new FileResponse(sound, { 'content-type': 'audio/wav', 'cache-control': 'no-store' });
    }),
  ];
}
