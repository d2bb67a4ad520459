import { logger } from '@/core/diagnostics';
import {
  AbortedError,
  createChildController,
  getSessionSignal,
  rejectIfAborted,
} from '@/core/events';
import {
  aiConversationApi,
  getElapsedCallDurationSeconds,
  type AiConversationSession,
  type AiConversationStartRequest,
} from '../session';
import { SilenceDetector } from './SilenceDetector';
import type { CallEndResult } from './types';

/** Aborts the latest request to start a session. */
let latestStartRequest = new AbortController();

/**
 * Requests a session, and cancels an earlier request. The server allows only one call per user, so
 * a delayed request of an earlier call could end the new call.
 */
function startSessionExclusively(
  request: AiConversationStartRequest,
): Promise<AiConversationSession> {
  latestStartRequest.abort();
  latestStartRequest = new AbortController();
  return aiConversationApi.start(request, latestStartRequest.signal);
}

/**
 * One session with the role's AI agent, from ringing to its end. A call that continues after
 * `pauseSession` gets a new segment. Work for a segment must stop when its signal is aborted.
 */
export class CallSegment {
  session?: AiConversationSession;
  /** The time at which the AI agent first entered the room, in milliseconds. */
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

  /** Aborted when this segment ends or the user signs out. */
  get signal(): AbortSignal {
    return this.controller.signal;
  }

  /** Waits for the work, and rejects if the segment has ended by then. */
  rejectIfEnded<T>(work: Promise<T> | T): Promise<T> {
    return rejectIfAborted(this.signal, work);
  }

  /**
   * Requests a session. Rejects if the request fails or the segment ends. Even if the segment ends
   * during the request, waits for the response, which contains the id that is needed to stop the
   * session.
   */
  async start(request: AiConversationStartRequest): Promise<AiConversationSession> {
    const session = await startSessionExclusively(request);
    if (this.signal.aborted) {
      void this.reportEnd(session, 0);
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
    // After a sign-out, return an empty result, so that the next user gets no record of this call.
    if (this.userSession.aborted) return { duration: 0 };
    this.result ??= this.stopSession();
    return this.result;
  }

  /** Calculates the duration of the session, and makes the server stop the session. */
  private stopSession(): CallEndResult {
    const { session } = this;
    if (!session) return { duration: 0 };
    const endedAt = this.connectionLostAt ?? Date.now();
    const duration = getElapsedCallDurationSeconds(this.connectedAt, endedAt);
    const whenStopped = this.reportEnd(session, duration);
    return { duration, sessionId: session.sessionId, conversationId: session.id, whenStopped };
  }

  /** Makes the server stop the session and charge the call minutes. Never rejects. */
  private async reportEnd({ id }: AiConversationSession, duration: number): Promise<void> {
    if (this.userSession.aborted) return;
    try {
      await aiConversationApi.stop(id, duration);
    } catch (error) {
      logger.error('[TRTC] stop session failed', { id }, error);
    }
  }
}
