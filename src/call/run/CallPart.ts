import { logger } from '@/core/diagnostics';
import { createChildController, getSessionSignal, rejectIfAborted } from '@/core/events';
import {
  aiConversationApi,
  getElapsedCallDurationSeconds,
  type AiConversationSession,
  type AiConversationStartRequest,
} from '../session';
import { Silence } from './Silence';
import type { CallEndResult } from './types';

/**
 * Takes back the last request for a session. A user has one call at a time: a request that still hangs
 * on the line would end the next one when it gets through.
 */
let lastStart = new AbortController();

/**
 * One session with the role's agent, from the ring to its end. A call has another one each time it
 * is taken up after a pause. Whatever waits or listens for one goes no further once it is over.
 */
export class CallPart {
  session?: AiConversationSession;
  /** When the agent first came. */
  connectedAt = 0;
  /** Since when nothing has come over the line; 0 while all is well. */
  brokenSince = 0;
  readonly silence = new Silence();
  private readonly userSession = getSessionSignal();
  private readonly ending = createChildController(this.userSession);
  private result?: CallEndResult;

  /** Aborted when the part or the user's session ends. */
  get signal(): AbortSignal {
    return this.ending.signal;
  }

  /** A session that comes when nobody waits for it any more is ended at once. */
  async start(request: AiConversationStartRequest): Promise<AiConversationSession> {
    lastStart.abort();
    lastStart = new AbortController();
    const session = await aiConversationApi.start(request, lastStart.signal);
    if (this.signal.aborted) void this.stop(session, 0);
    this.session = await rejectIfAborted(this.signal, session);
    return session;
  }

  /** Ends it at once and tells the server, which may take its time. Later calls change nothing. */
  end(): CallEndResult {
    this.ending.abort();
    // Whoever has signed in meanwhile gets nothing of this call.
    if (this.userSession.aborted) return { duration: 0 };
    this.result ??= this.sumUp();
    return this.result;
  }

  private sumUp(): CallEndResult {
    const { session } = this;
    if (!session) return { duration: 0 };
    const duration = getElapsedCallDurationSeconds(
      this.connectedAt,
      this.brokenSince || Date.now(),
    );
    const whenStopped = this.stop(session, duration);
    return { duration, sessionId: session.sessionId, conversationId: session.id, whenStopped };
  }

  private async stop({ id }: AiConversationSession, duration: number): Promise<void> {
    if (this.userSession.aborted) return;
    try {
      await aiConversationApi.stop(id, duration);
    } catch (error) {
      logger.error('[TRTC] stop session failed', { id }, error);
    }
  }
}
