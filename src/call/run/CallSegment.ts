import { logger } from '@/core/diagnostics';
import { AbortedError, createChildController, getSessionSignal } from '@/core/events';
import {
  aiConversationApi,
  getElapsedCallDurationSeconds,
  type AiConversationSession,
  type AiConversationStartRequest,
} from '../session';
import { SilenceDetector } from './SilenceDetector';
import type { CallEndResult } from './types';

/**
 * Aborts the latest request to start a session, even if an earlier call has sent it. The server
 * allows only one call per user, so a delayed request could end the next call.
 */
let lastStartRequestController = new AbortController();

/**
 * One session with the role's agent, from ringing to its end. A call that is paused and continued
 * has several segments. Work for a segment must stop when its signal is aborted.
 */
export class CallSegment {
  session?: AiConversationSession;
  /** The time at which the agent first entered the room, in milliseconds. */
  connectedAt?: number;
  /**
   * The time at which the connection was lost, in milliseconds. Undefined while the connection
   * works.
   */
  connectionLostAt?: number;
  readonly silenceDetector = new SilenceDetector();
  private readonly userSession = getSessionSignal();
  private readonly controller = createChildController(this.userSession);
  private result?: CallEndResult;

  /** Aborted when this segment or the user's session ends. */
  get signal(): AbortSignal {
    return this.controller.signal;
  }

  /**
   * Requests a session. Rejects if the request fails. Also rejects if the segment has ended
   * meanwhile, and stops the new session.
   */
  async start(request: AiConversationStartRequest): Promise<AiConversationSession> {
    lastStartRequestController.abort();
    lastStartRequestController = new AbortController();
    const session = await aiConversationApi.start(request, lastStartRequestController.signal);
    if (this.signal.aborted) {
      void this.stopOnServer(session, 0);
      throw new AbortedError();
    }
    this.session = session;
    return session;
  }

  /**
   * Ends this segment immediately, without waiting for the server. If the segment has already
   * ended, returns the same result as before.
   */
  end(): CallEndResult {
    this.controller.abort();
    // After a sign-out, the next user must not get a record of this call.
    if (this.userSession.aborted) return { duration: 0 };
    this.result ??= this.stopSession();
    return this.result;
  }

  private stopSession(): CallEndResult {
    const { session } = this;
    if (!session) return { duration: 0 };
    const endedAt = this.connectionLostAt ?? Date.now();
    const duration = getElapsedCallDurationSeconds(this.connectedAt, endedAt);
    const whenStopped = this.stopOnServer(session, duration);
    return { duration, sessionId: session.sessionId, conversationId: session.id, whenStopped };
  }

  private async stopOnServer({ id }: AiConversationSession, duration: number): Promise<void> {
    if (this.userSession.aborted) return;
    try {
      await aiConversationApi.stop(id, duration);
    } catch (error) {
      logger.error('[TRTC] stop session failed', { id }, error);
    }
  }
}
