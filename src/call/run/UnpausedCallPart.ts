import { logger } from '@/core/diagnostics';
import {
  AbortedError,
  createChildAbortController,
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

let latestStartRequest = new AbortController();

/**
 * Requests a session, and cancels an earlier request that is still in flight. The server allows
 * only one call per user, so the earlier request could end the new call if it arrived later.
 */
function startAiSession(request: AiConversationStartRequest): Promise<AiConversationSession> {
  latestStartRequest.abort();
  latestStartRequest = new AbortController();
  return aiConversationApi.start(request, latestStartRequest.signal);
}

/**
 * A segment of a call, which is the part between two pauses. Each segment is a new session with the
 * role's AI agent. All work for a segment must stop when its `signal` is aborted.
 */
export class UnpausedCallPart {
  session?: AiConversationSession;
  readonly silenceDetector = new SilenceDetector();
  /**
   * When the AI agent entered the room, as a time of `performance.now()`. With `Date.now()`, a
   * change of the device's clock would change the duration for which the user pays.
   */
  private connectedAt?: number;
  /** The time of `performance.now()` when the connection was lost. Undefined while connected. */
  private connectionLostAt?: number;
  private readonly userSession = getSessionSignal();
  private readonly controller = createChildAbortController(this.userSession);
  private result?: CallEndResult;

  /** Aborted when this segment ends or the user signs out. */
  get signal(): AbortSignal {
    return this.controller.signal;
  }

  /** Waits for `work`. Rejects if the segment has ended in the meantime. */
  rejectIfEnded<T>(work: Promise<T> | T): Promise<T> {
    return rejectIfAborted(this.signal, work);
  }

  /** Runs steps one after another. If the segment ends, rejects after the current step. */
  async runSteps(steps: readonly (() => Promise<unknown>)[]): Promise<void> {
    for (const step of steps) await this.rejectIfEnded(step());
  }

  /**
   * Starts to count the duration for which the user pays. Call this when the AI agent enters the
   * room. Returns false if the agent has entered before, and then changes nothing.
   */
  markConnected(): boolean {
    if (this.connectedAt !== undefined) return false;
    this.connectedAt = performance.now();
    return true;
  }

  /**
   * Records that the connection was lost at `since`, a time of `performance.now()`. Returns the
   * duration of the call until then, in milliseconds. If the connection does not recover, the user
   * pays only for this duration.
   */
  markConnectionLost(since: number): number {
    this.connectionLostAt = since;
    return since - (this.connectedAt ?? since);
  }

  markConnectionRecovered(): void {
    this.connectionLostAt = undefined;
  }

  /**
   * Requests a session with the AI agent. If the segment ends during the request, stops
   * the new session and rejects. Waits for the response even then, because only the response
   * contains the id that is needed to stop the session.
   */
  async start(request: AiConversationStartRequest): Promise<AiConversationSession> {
    const session = await startAiSession(request);
    if (this.signal.aborted) {
      void this.reportEnd(session, 0);
      throw new AbortedError();
    }
    this.session = session;
    return session;
  }

  /**
   * Ends this segment, which is the part of a call between two pauses, without waiting for the
   * server. If the segment has already ended, returns the same result as before.
   */
  end(): CallEndResult {
    this.controller.abort();
    // After a sign-out, return an empty result, so that the next user gets no record of this call.
    if (this.userSession.aborted) return { duration: 0 };
    this.result ??= this.stopSession();
    return this.result;
  }

  /** Calculates how long the segment has lasted, and ends its session on the server. */
  private stopSession(): CallEndResult {
    const { session } = this;
    if (!session) return { duration: 0 };
    const endedAt = this.connectionLostAt ?? performance.now();
    const duration = getElapsedCallDurationSeconds(this.connectedAt, endedAt);
    const whenStopped = this.reportEnd(session, duration);
    return { duration, sessionId: session.sessionId, conversationId: session.id, whenStopped };
  }

  /** Ends the session on the server, which then charges the call minutes. Never rejects. */
  private async reportEnd({ id }: AiConversationSession, duration: number): Promise<void> {
    if (this.userSession.aborted) return;
    try {
      await aiConversationApi.stop(id, duration);
    } catch (error) {
      logger.error('[TRTC] stop session failed', { id }, error);
    }
  }
}
