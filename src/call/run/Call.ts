import { sensorTrack, type TrackProperties } from '@/core/analytics';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { createObservable } from '@/platform/audio/createObservable';
import { AudioControls, trtcService } from '../room';
import { getVoiceCallTrackPayload } from '../session';
import { hideCallNotice } from './callNotice';
import type { CallPart } from './CallPart';
import type { CallInputs, CallState } from './types';

/** What there is to say while no session runs. */
export const NO_SESSION = {
  session: undefined,
  remoteUserId: undefined,
  aiState: undefined,
  errorText: undefined,
  connectedAt: 0,
  brokenSince: 0,
  quotaExhausted: false,
  inactivityTimedOut: false,
  startRejected: false,
} satisfies Partial<CallState>;

/** A call as it stands: what its screen shows of it, and the part that is running. */
export class Call {
  part?: CallPart;
  audio = new AudioControls();
  readonly view = createObservable<CallState>({
    ...NO_SESSION,
    phase: 'idle',
    statusText: i18n.t('准备开始通话'),
    isMuted: false,
    isSpeakerOn: false,
    subtitles: [],
    transcript: [],
  });

  constructor(public inputs: CallInputs) {}

  describe(contentInfo?: { content: string }): TrackProperties {
    const { contact } = this.inputs;
    const callId = this.part?.session?.sessionId;
    const call = { roleId: contact?.id, roleTitle: contact?.name, callId };
    return getVoiceCallTrackPayload(call, { includeContentType: true, contentInfo });
  }

  /** Without its room a part is over: the microphone closes, and no more minutes are counted. */
  breakOff(changes: Partial<CallState>): void {
    this.part?.end();
    hideCallNotice();
    trtcService.exitRoom().catch((error) => logger.error('[TRTC] exitRoom failed', error));
    this.view.change(changes);
  }

  /** The code is for us: it means nothing to a user. */
  fail(errorText: string, statusText: string, code?: number): void {
    const content = code === undefined ? errorText : `${errorText} (${code})`;
    sensorTrack.track('voice_call_failed', this.describe({ content }));
    this.breakOff({ phase: 'error', errorText, statusText });
  }
}
