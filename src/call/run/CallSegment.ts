import { logger } from '@/core/diagnostics';
import { createChildAbortController, getSessionSignal, throwIfAborted } from '@/core/events';
import {
  aiConversationApi,
  type AiConversationSession,
  type AiConversationStartRequest,
} from '../session';
import { CallStopwatch } from './CallStopwatch';
import type { CallEndResult } from './types';

type CallSegmentResult = Omit<CallEndResult, 'transcript'>;

const EMPTY_RESULT: CallSegmentResult = { duration: 0, wasConnected: false };

let latestStartRequest = new AbortController();

/**
 * Requests a session with an AI agent. The server allows one call per user, and ends the earlier
 * session when it starts a new one. So this function cancels an earlier request that is still in
 * flight: if that request reached the server last, it would end the new call.
 */
function requestAiSession(request: AiConversationStartRequest): Promise<AiConversationSession> {
  latestStartRequest.abort();
  latestStartRequest = new AbortController();
  return aiConversationApi.start(request, latestStartRequest.signal);
}

/** The part of a call between two pauses. Each segment has its own session with the AI agent. */
export class CallSegment {
  /** The session with the AI agent. Undefined until `startAiSession` has resolved. */
  aiSession?: AiConversationSession;
  readonly stopwatch = new CallStopwatch();
  private readonly signOutSignal = getSessionSignal();
  private readonly controller = createChildAbortController(this.signOutSignal);
  private result?: CallSegmentResult;

  /** Aborted when this segment ends or the user signs out. */
  get signal(): AbortSignal {
    return this.controller.signal;
  }

  /**
   * Runs the steps one after another. Rejects if a step fails or the segment ends. No step starts
   * after the segment has ended.
   */
  async run(...steps: (() => unknown)[]): Promise<void> {
    for (const step of steps) {
      throwIfAborted(this.signal);
      await step();
    }
    throwIfAborted(this.signal);
  }

  /**
   * Starts a session with the AI agent. Rejects if the request fails or the segment ends. If the
   * segment ends during the request, first waits for the response, which contains the id that is
   * needed to stop the new session.
   */
  async startAiSession(request: AiConversationStartRequest): Promise<AiConversationSession> {
    throwIfAborted(this.signal);
    const aiSession = await requestAiSession(request);
    if (this.signal.aborted) void this.stopAiSession(aiSession, 0);
    throwIfAborted(this.signal);
    this.aiSession = aiSession;
    return aiSession;
  }

  /**
   * Ends this segment without waiting for the server. If the segment has already ended, returns the
   * same result as before.
   */
  end(): CallSegmentResult {
    this.controller.abort();
    // After a sign-out, return an empty result, so that the next user gets no record of this call.
    if (this.signOutSignal.aborted) return EMPTY_RESULT;
    this.result ??= this.createResultAndStopAiSession();
    return this.result;
  }

  private createResultAndStopAiSession(): CallSegmentResult {
    const { aiSession, stopwatch } = this;
    if (!aiSession) return EMPTY_RESULT;
    const duration = Math.floor(stopwatch.getDurationMs() / 1000);
    return {
      duration,
      wasConnected: stopwatch.hasStarted,
      sessionId: aiSession.sessionId,
      conversationId: aiSession.id,
      userId: aiSession.uid,
      whenStopped: this.stopAiSession(aiSession, duration),
    };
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
