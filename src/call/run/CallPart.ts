import { logger } from '@/core/diagnostics';
import { OutlivedError, startSessionWork } from '@/core/events';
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
  private readonly work = startSessionWork();
  private readonly ending = new AbortController();
  private result?: CallEndResult;

  /** Aborted when the part ends. */
  get signal(): AbortSignal {
    return this.ending.signal;
  }

  get isOver(): boolean {
    return this.signal.aborted || this.work.isOutlived();
  }

  async during<T>(work: Promise<T> | T): Promise<T> {
    const result = await work;
    if (this.isOver) throw new OutlivedError('This part of the call is over');
    return result;
  }

  /** A session that comes when nobody waits for it any more is ended at once. */
  async start(request: AiConversationStartRequest): Promise<AiConversationSession> {
    lastStart.abort();
    lastStart = new AbortController();
    const session = await aiConversationApi.start(request, lastStart.signal);
    if (this.isOver) void this.stop(session, 0);
    this.session = await this.during(session);
    return session;
  }

  /** Ends it at once and tells the server, which may take its time. Later calls change nothing. */
  end(): CallEndResult {
    this.ending.abort();
    // Whoever has signed in meanwhile gets nothing of this call.
    if (this.work.isOutlived()) return { duration: 0 };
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
    if (this.work.isOutlived()) return;
    try {
      await aiConversationApi.stop(id, duration);
    } catch (error) {
      logger.error('[TRTC] stop session failed', { id }, error);
    }
  }
}
