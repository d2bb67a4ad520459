import { logger } from '@/core/diagnostics';
import {
  AbortedError,
  createChildAbortController,
  getSessionSignal,
  rejectIfAborted,
} from '@/core/events';
import {
  aiConversationApi,
  type AiConversationSession,
  type AiConversationStartRequest,
} from '../session';
import type { CallEndResult } from './types';

let latestStartRequest = new AbortController();

/**
 * Requests a session with an AI agent, and cancels an earlier request that is still in flight. The
 * server allows only one call per user, so the earlier request could end the new call if it arrived
 * later.
 */
function requestAiCallSession(request: AiConversationStartRequest): Promise<AiConversationSession> {
  latestStartRequest.abort();
  latestStartRequest = new AbortController();
  return aiConversationApi.start(request, latestStartRequest.signal);
}

/**
 * The part of a call between two pauses. Each segment has its own session with the role's AI agent.
 * All work for a segment must stop when its `signal` is aborted.
 */
export class CallSegment {
  /** The session with the AI agent. Undefined until `startAiSession` has resolved. */
  aiSession?: AiConversationSession;
  /**
   * When the AI agent entered the room, as a `performance.now()` timestamp. With `Date.now()`, a
   * change of the device's clock would change the duration for which the user pays.
   */
  private connectedAt?: number;
  /** When the connection was lost, as a `performance.now()` timestamp. Unset while connected. */
  private connectionLostAt?: number;
  private readonly signOutSignal = getSessionSignal();
  private readonly controller = createChildAbortController(this.signOutSignal);
  private result?: CallEndResult;

  /** Aborted when this segment ends or the user signs out. */
  get signal(): AbortSignal {
    return this.controller.signal;
  }

  rejectIfEnded<T>(work: Promise<T> | T): Promise<T> {
    return rejectIfAborted(this.signal, work);
  }

  /**
   * Starts the time that the user pays for. Call this when the AI agent enters the room. Returns
   * false if the time has already started.
   */
  markConnected(): boolean {
    if (this.connectedAt !== undefined) return false;
    this.connectedAt = performance.now();
    return true;
  }

  /**
   * Records when the connection was lost, as a `performance.now()` timestamp. The user pays for the
   * time after `since` only if the connection recovers.
   */
  markConnectionLost(since: number): void {
    this.connectionLostAt = since;
  }

  markConnectionRecovered(): void {
    this.connectionLostAt = undefined;
  }

  /** Returns how long the user has been connected to the AI agent. */
  getDurationMs(): number {
    if (this.connectedAt === undefined) return 0;
    return Math.max(0, (this.connectionLostAt ?? performance.now()) - this.connectedAt);
  }

  /**
   * If the segment ends during the request, waits for the response and then rejects. Only the
   * response contains the id that is needed to stop the new session.
   */
  async startAiSession(request: AiConversationStartRequest): Promise<AiConversationSession> {
    const aiSession = await requestAiCallSession(request);
    if (this.signal.aborted) {
      void this.stopAiSession(aiSession, 0);
      throw new AbortedError();
    }
    this.aiSession = aiSession;
    return aiSession;
  }

  /**
   * Ends this segment without waiting for the server. If the segment has already ended, returns the
   * same result as before.
   */
  end(): CallEndResult {
    this.controller.abort();
    // After a sign-out, return an empty result, so that the next user gets no record of this call.
    if (this.signOutSignal.aborted) return { duration: 0 };
    this.result ??= this.createResultAndStopAiSession();
    return this.result;
  }

  private createResultAndStopAiSession(): CallEndResult {
    const { aiSession } = this;
    if (!aiSession) return { duration: 0 };
    const duration = Math.floor(this.getDurationMs() / 1000);
    const whenStopped = this.stopAiSession(aiSession, duration);
    return { duration, sessionId: aiSession.sessionId, conversationId: aiSession.id, whenStopped };
  }

  /**
   * Stops the session on the server. The duration is in seconds. Never rejects, and does not retry:
   * the server also ends the session and charges the call minutes when the user has left the room.
   */
  private async stopAiSession({ id }: AiConversationSession, duration: number): Promise<void> {
    // After a sign-out, skip the request, because the server would refuse it.
    if (this.signOutSignal.aborted) return;
    try {
      await aiConversationApi.stop(id, duration);
    } catch (error) {
      logger.error('[TRTC] stop session failed', { id }, error);
    }
  }
}
