import { sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { createObservableState } from '@/platform/audio/createObservableState';
import { CallAudioController, trtcService } from '../room';
import { getVoiceCallTrackPayload } from '../session';
import { hideCallNotification } from './callNotification';
import { UnpausedCallPart } from './UnpausedCallPart';
import type { CallEndResult, CallState, VoiceCallOptions } from './types';

/**
 * The part of a call's state that belongs to one session on the server, with its initial values. A
 * call gets a new session after each pause.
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
 * The state of one voice call, for the call screen. A call consists of segments: after each pause,
 * the call continues as a new `UnpausedCallPart`. Only `CallController` may call `beginUnpausedPart` and
 * `endUnpausedPart`.
 */
export class Call {
  audio = new CallAudioController();
  private currentUnpausedPart?: UnpausedCallPart;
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

  /** The current segment. Undefined before the first segment and after `endUnpausedPart`. */
  get unpausedPart(): UnpausedCallPart | undefined {
    return this.currentUnpausedPart;
  }

  beginUnpausedPart(): UnpausedCallPart {
    this.currentUnpausedPart = new UnpausedCallPart();
    return this.currentUnpausedPart;
  }

  /**
   * Ends the current segment because the user or the app pauses or ends the call, and returns its
   * duration. Does not wait for the server, so that the user can also hang up offline.
   */
  endUnpausedPart(): CallEndResult {
    const result = this.unpausedPart?.end() ?? { duration: 0 };
    this.currentUnpausedPart = undefined;
    hideCallNotification();
    return result;
  }

  getTrackProperties(contentInfo?: { content: string }): AnalyticsProperties {
    const { contact } = this.inputs;
    const callId = this.unpausedPart?.session?.sessionId;
    const call = { roleId: contact?.id, roleTitle: contact?.name, callId };
    return getVoiceCallTrackPayload(call, { includeContentType: true, contentInfo });
  }

  /**
   * Stops the current segment because its room has closed or failed: turns off the microphone and
   * stops the charging of call minutes. Then shows `changes` on the call screen. The segment stays
   * the current one, so that `endUnpausedPart` can still return the duration.
   */
  stopUnpausedPart(changes: Partial<CallState>): void {
    this.unpausedPart?.end();
    hideCallNotification();
    trtcService.exitRoom().catch((error) => logger.error('[TRTC] exitRoom failed', error));
    this.view.change(changes);
  }

  /** Stops the current segment and shows an error. */
  fail(
    errorText: string,
    statusText: string,
    { code, startRejected = false }: CallFailureOptions = {},
  ): void {
    const content = code === undefined ? errorText : `${errorText} (${code})`;
    sensorTrack.track('voice_call_failed', this.getTrackProperties({ content }));
    this.stopUnpausedPart({ phase: 'error', errorText, statusText, startRejected });
  }
}
