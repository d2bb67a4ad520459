import { sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { createObservableState } from '@/platform/audio/createObservableState';
import { CallAudioController, trtcService } from '../room';
import { getVoiceCallTrackPayload } from '../session';
import { hideCallNotification } from './callNotification';
import { CallPartBetweenPauses } from './CallPartBetweenPauses';
import type { CallEndResult, CallState, VoiceCallOptions } from './types';

/**
 * Initial values of the state that is reset when a session begins, and when the call pauses or
 * ends. One call can have several sessions.
 */
export const INITIAL_SESSION_STATE = {
  session: undefined,
  remoteUserId: undefined,
  aiState: undefined,
  errorText: undefined,
  connectedAt: undefined,
  connectionLostAt: undefined,
  quotaExhausted: false,
  inactivityTimedOut: false,
  startRejected: false,
} satisfies Partial<CallState>;

interface CallFailureOptions {
  /** The error code, for analytics. */
  code?: number;
  startRejected?: boolean;
}

/**
 * The data of one call, which its screen shows. A call consists of segments: each segment is a
 * session with the role's AI agent. Only `CallController` may call `beginSegment` and `endSegment`.
 */
export class Call {
  audio = new CallAudioController();
  private currentSegment?: CallPartBetweenPauses;
  readonly view = createObservableState<CallState>({
    ...INITIAL_SESSION_STATE,
    phase: 'idle',
    statusText: i18n.t('准备开始通话'),
    isMuted: false,
    isSpeakerOn: false,
    subtitles: [],
    transcript: [],
  });

  constructor(public inputs: VoiceCallOptions) {}

  /** Undefined before the first session, and after `endSegment`. */
  get segment(): CallPartBetweenPauses | undefined {
    return this.currentSegment;
  }

  beginSegment(): CallPartBetweenPauses {
    this.currentSegment = new CallPartBetweenPauses();
    return this.currentSegment;
  }

  /**
   * Ends the current segment without waiting for the server, so that hanging up also works offline.
   */
  endSegment(): CallEndResult {
    const result = this.segment?.end() ?? { duration: 0 };
    this.currentSegment = undefined;
    hideCallNotification();
    return result;
  }

  getTrackProperties(contentInfo?: { content: string }): AnalyticsProperties {
    const { contact } = this.inputs;
    const callId = this.segment?.session?.sessionId;
    const call = { roleId: contact?.id, roleTitle: contact?.name, callId };
    return getVoiceCallTrackPayload(call, { includeContentType: true, contentInfo });
  }

  /**
   * Ends the current segment after its room has closed or failed. This turns off the microphone and
   * stops the charging of call minutes. Keeps the segment, so that `endSegment` can later return its
   * duration.
   */
  endSegmentWithState(changes: Partial<CallState>): void {
    this.segment?.end();
    hideCallNotification();
    trtcService.exitRoom().catch((error) => logger.error('[TRTC] exitRoom failed', error));
    this.view.change(changes);
  }

  /** Ends the current segment and shows an error. */
  fail(
    errorText: string,
    statusText: string,
    { code, startRejected = false }: CallFailureOptions = {},
  ): void {
    const content = code === undefined ? errorText : `${errorText} (${code})`;
    sensorTrack.track('voice_call_failed', this.getTrackProperties({ content }));
    this.endSegmentWithState({ phase: 'error', errorText, statusText, startRejected });
  }
}
