import { sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { createObservableState } from '@/platform/audio/createObservableState';
import { trtcService } from '../room';
import { getVoiceCallTrackPayload } from '../session';
import { hideCallNotification } from './callNotification';
import { CallSegment } from './CallSegment';
import type { CallEndResult, CallState, VoiceCallOptions } from './types';

/** The initial values of the state that is reset for each segment of a call. */
export const INITIAL_CALL_SEGMENT_STATE = {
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

interface CallFailure {
  errorText: string;
  statusText: string;
  /** The error code, for analytics. */
  code?: number;
  startRejected?: boolean;
}

/**
 * A voice call. It consists of segments: a pause ends a segment, and a new segment begins when the
 * call continues.
 */
export class Call {
  /** The latest segment, which may have ended. Undefined before the call first starts. */
  segment?: CallSegment;
  readonly view = createObservableState<CallState>({
    ...INITIAL_CALL_SEGMENT_STATE,
    phase: 'idle',
    statusText: i18n.t('准备开始通话'),
    isMuted: false,
    isSpeakerOn: false,
    subtitles: [],
    transcript: [],
  });

  constructor(public inputs: VoiceCallOptions) {}

  updateInputs(inputs: VoiceCallOptions): void {
    this.inputs = inputs;
  }

  /** Whether the call is connecting or connected. False during a pause. */
  get isRunning(): boolean {
    return this.segment?.signal.aborted === false;
  }

  beginSegment(): CallSegment {
    this.segment = new CallSegment();
    return this.segment;
  }

  /**
   * Ends the latest segment and returns its result. If the segment has already ended, only returns
   * the result again. Does not wait for the server, so that the user can also hang up offline.
   */
  endSegment(): CallEndResult {
    hideCallNotification();
    const { transcript } = this.view.getState();
    return { duration: 0, wasConnected: false, ...this.segment?.end(), transcript };
  }

  getTrackProperties(contentInfo?: { content: string }): AnalyticsProperties {
    const { contact } = this.inputs;
    const callId = this.segment?.aiSession?.sessionId;
    const call = { roleId: contact?.id, roleTitle: contact?.name, callId };
    return getVoiceCallTrackPayload(call, { includeContentType: true, contentInfo });
  }

  /**
   * Turns off the microphone and stops the charging of call minutes, because the room has closed or
   * failed. Then shows `changes` on the call screen.
   */
  handleRoomClosed(changes: Partial<CallState>): void {
    this.endSegment();
    trtcService.exitRoom().catch((error) => logger.error('[TRTC] exitRoom failed', error));
    this.view.change(changes);
  }

  /** Ends the call and shows an error. */
  fail({ errorText, statusText, code, startRejected = false }: CallFailure): void {
    const content = code === undefined ? errorText : `${errorText} (${code})`;
    sensorTrack.track('voice_call_failed', this.getTrackProperties({ content }));
    this.handleRoomClosed({ phase: 'error', errorText, statusText, startRejected });
  }
}
