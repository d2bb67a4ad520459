import { getServerErrorText, isRejectedByServer } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { EVENTS, listenToEvent } from '@/core/events';
import { i18n } from '@/core/i18n';
import { AudioControls, trtcService } from '../room';
import { Call, INITIAL_SESSION_STATE } from './Call';
import { interruptAI, toggleMute, toggleSpeaker } from './callButtons';
import { joinRoom, MissingUserIdError } from './joinRoom';
import { monitorCall } from './monitorCall';
import type { CallEndResult, CallInputs, CallOperations, CallState } from './types';

/** Waits for a request to leave the room. Resolves to whether it has succeeded. */
async function waitUntilRoomLeft(leaving: Promise<void>): Promise<boolean> {
  try {
    await leaving;
    return true;
  } catch (error) {
    logger.error('[TRTC] leaving the room failed', error);
    return false;
  }
}

/** Returns what the screen shows after a session, or after a failed attempt to leave its room. */
function createEndedCallState(hasLeftRoom: boolean): Partial<CallState> {
  const statusText = i18n.t(hasLeftRoom ? '通话已结束' : '结束通话失败');
  return {
    ...INITIAL_SESSION_STATE,
    phase: hasLeftRoom ? 'ended' : 'error',
    errorText: hasLeftRoom ? undefined : statusText,
    statusText,
  };
}

/** Starts, pauses and ends the call of one screen. */
export class CallController {
  private readonly call: Call;
  private isScreenMounted = false;
  /** The value of `autoJoin` at the last update. The call starts when the value becomes true. */
  private previousAutoJoin = false;
  /** Resolves when the call has ended. Only set while the call is ending. */
  private hangingUp?: Promise<CallEndResult>;

  constructor(inputs: CallInputs) {
    this.call = new Call(inputs);
    monitorCall(this.call);
  }

  get view() {
    return this.call.view;
  }

  /** Call this when the screen mounts. Returns a cleanup function, which hangs up. */
  readonly mount = (): (() => void) => {
    this.isScreenMounted = true;
    const stopListening = listenToEvent(EVENTS.LOGOUT, () => {
      void this.hangup();
      this.view.change({ subtitles: [], transcript: [] });
    });
    return () => {
      this.isScreenMounted = false;
      stopListening();
      // React's strict mode unmounts the screen and mounts it again immediately. To continue the
      // call in that case, wait a moment before hanging up.
      queueMicrotask(() => {
        if (!this.isScreenMounted) void this.hangup();
      });
    };
  };

  /**
   * Sets the inputs of later requests, and starts the call when `autoJoin` becomes true. If
   * `autoJoin` becomes false, a running call continues.
   */
  update(inputs: CallInputs): void {
    this.call.inputs = inputs;
    const { autoJoin = true } = inputs;
    if (autoJoin && !this.previousAutoJoin) void this.joinCall();
    this.previousAutoJoin = autoJoin;
  }

  private readonly joinCall = async (): Promise<void> => {
    const { call } = this;
    // Do not start the call while it is still ending, because the end of the call resets the state
    // that the screen shows. The call also need not start later, since the screen is closing.
    if (!this.isScreenMounted || this.hangingUp) return;
    // If a session is still running, end it first. There is no need to wait: the room stops the old
    // session immediately, and can be entered again.
    if (call.segment) void this.pauseSession();
    const segment = call.beginSegment();
    try {
      await joinRoom(call, segment);
    } catch (error) {
      if (!segment.signal.aborted) this.showJoinFailure(error);
    }
  };

  /** Ends the session after it could not be started, and shows the reason. */
  private showJoinFailure(error: unknown): void {
    logger.error('[TRTC] joinCall failed', error);
    const statusText = i18n.t('进入通话失败');
    const textOrKey =
      error instanceof MissingUserIdError ? error.message : getServerErrorText(error);
    const errorText = textOrKey ? i18n.t(textOrKey) : statusText;
    this.call.fail(errorText, statusText, { startRejected: isRejectedByServer(error, [400]) });
  }

  /**
   * Ends the session, but keeps the room and its settings for the next session. Never rejects: if
   * leaving the room fails, only logs the error.
   */
  private readonly pauseSession = async (): Promise<CallEndResult> => {
    const result = this.call.endSegment();
    const leaving = trtcService.exitRoom();
    this.view.change(createEndedCallState(true));
    await waitUntilRoomLeft(leaving);
    return result;
  };

  /**
   * Ends the call before its screen closes. While the call is already ending, returns the same
   * promise as before.
   */
  private readonly hangup = (): Promise<CallEndResult> => {
    this.hangingUp ??= this.endCall().finally(() => {
      this.hangingUp = undefined;
    });
    return this.hangingUp;
  };

  private async endCall(): Promise<CallEndResult> {
    const { call, view } = this;
    const result = call.endSegment();
    const leaving = trtcService.cleanup();
    // After `pauseSession`, the phase is already "ended", and must not change back to "ending".
    const phase = view.getState().phase === 'ended' ? 'ended' : 'ending';
    view.change({ phase, statusText: i18n.t('正在结束通话...') });
    const hasLeftRoom = await waitUntilRoomLeft(leaving);
    // Reset the microphone and the speaker, because the next call gets a new room. There, the
    // microphone is on and the speaker is off.
    call.audio = new AudioControls();
    view.change({ ...createEndedCallState(hasLeftRoom), isMuted: false, isSpeakerOn: false });
    return result;
  }

  readonly operations: CallOperations = {
    joinCall: this.joinCall,
    pauseSession: this.pauseSession,
    hangup: this.hangup,
    interruptAI: () => interruptAI(this.call),
    toggleMute: () => toggleMute(this.call),
    toggleSpeaker: () => toggleSpeaker(this.call),
  };
}
