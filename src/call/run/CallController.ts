import { getServerErrorText, isRejectedByServer } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { EVENTS, listenToEvent } from '@/core/events';
import { i18n } from '@/core/i18n';
import { trtcService } from '../room';
import { Call, INITIAL_CALL_SEGMENT_STATE } from './Call';
import { interruptAI, toggleMute, toggleSpeaker } from './callButtons';
import { joinRoom, MissingUserIdError } from './joinRoom';
import type { CallActions, CallEndResult, CallState, VoiceCallOptions } from './types';

/** Waits until the room is left. Resolves to false if leaving it has failed. Never rejects. */
async function waitForRoomExit(leaving: Promise<void>): Promise<boolean> {
  try {
    await leaving;
    return true;
  } catch (error) {
    logger.error('[TRTC] leaving the room failed', error);
    return false;
  }
}

/**
 * Returns the state of the call screen after the call has ended or paused. The state contains an
 * error if the call room could not be left.
 */
function createEndedCallState(hasLeftRoom: boolean): Partial<CallState> {
  const statusText = i18n.t(hasLeftRoom ? '通话已结束' : '结束通话失败');
  return {
    ...INITIAL_CALL_SEGMENT_STATE,
    phase: hasLeftRoom ? 'ended' : 'error',
    errorText: hasLeftRoom ? undefined : statusText,
    statusText,
  };
}

/**
 * Controls the voice call of a screen: starts, pauses and ends the call.
 *
 * | operation      | segment | room              | phases                                      |
 * | -------------- | ------- | ----------------- | ------------------------------------------- |
 * | `joinCall`     | begins  | is entered        | "connecting", then "joined" or "error"      |
 * | `pauseSession` | ends    | is left           | "ended"; `joinCall` can continue the call   |
 * | `hangup`       | ends    | is left for good  | "ending", then "ended" or "error"           |
 *
 * A segment is the part of the call between two pauses. Each segment has its own session on the
 * server. If the room closes or fails, `Call.handleRoomClosed` ends the segment.
 */
export class CallController {
  private readonly call: Call;
  /** Whether the screen has unmounted. */
  private isScreenClosed = false;
  /** The value of `autoJoin` at the last update. The call starts when the value becomes true. */
  private previousAutoJoin = false;
  /** Resolves when the call has ended. Only set while the call is ending. */
  private hangingUp?: Promise<CallEndResult>;

  constructor(inputs: VoiceCallOptions) {
    this.call = new Call(inputs);
  }

  get view() {
    return this.call.view;
  }

  /** Call this when the screen mounts. Returns a cleanup function, which hangs up. */
  readonly mount = (): (() => void) => {
    this.isScreenClosed = false;
    const stopListening = listenToEvent(EVENTS.LOGOUT, () => {
      void this.hangup();
      this.view.change({ subtitles: [], transcript: [] });
    });
    return () => {
      this.isScreenClosed = true;
      stopListening();
      // React's strict mode unmounts the screen and mounts it again immediately. To continue the
      // call in that case, wait a moment before hanging up.
      queueMicrotask(() => {
        if (this.isScreenClosed) void this.hangup();
      });
    };
  };

  /**
   * Updates the inputs of the call. Starts the call when `autoJoin` changes to true. Changing
   * `autoJoin` back to false does not end the call.
   */
  update(inputs: VoiceCallOptions): void {
    this.call.inputs = inputs;
    const { autoJoin = true } = inputs;
    if (autoJoin && !this.previousAutoJoin) void this.joinCall();
    this.previousAutoJoin = autoJoin;
  }

  private readonly joinCall = async (): Promise<void> => {
    const { call } = this;
    // The user is leaving the call, so do not start it again. The end of the previous call would
    // also reset the state of the new call.
    if (this.isScreenClosed || this.hangingUp) return;
    // End the previous segment if it is still running. There is no need to wait until the app has
    // left the room, because the app can enter the room again immediately.
    if (call.segment) void this.pauseSession();
    const segment = call.beginSegment();
    try {
      await joinRoom(call, segment);
    } catch (error) {
      if (!segment.signal.aborted) this.showJoinFailure(error);
    }
  };

  /** Stops a failed attempt to connect the call, and shows why it has failed. */
  private showJoinFailure(error: unknown): void {
    logger.error('[TRTC] joinCall failed', error);
    const statusText = i18n.t('进入通话失败');
    const textOrKey =
      error instanceof MissingUserIdError ? error.message : getServerErrorText(error);
    const errorText = textOrKey ? i18n.t(textOrKey) : statusText;
    this.call.fail(errorText, statusText, { startRejected: isRejectedByServer(error, [400]) });
  }

  /**
   * Ends the segment, but keeps the room and the audio settings, so that the call can continue in
   * another segment. Never rejects.
   */
  private readonly pauseSession = async (): Promise<CallEndResult> => {
    const result = this.call.endSegment();
    const leaving = trtcService.exitRoom();
    this.view.change(createEndedCallState(true));
    await waitForRoomExit(leaving);
    return result;
  };

  /**
   * Ends the call for good, before its screen closes. If the call is already ending, returns the
   * promise of the earlier request. Never rejects.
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
    // If `pauseSession` has already ended the segment, keep the phase "ended". Otherwise the screen
    // would go back to "ending".
    const phase = view.getState().phase === 'ended' ? 'ended' : 'ending';
    view.change({ phase, statusText: i18n.t('正在结束通话...') });
    const hasLeftRoom = await waitForRoomExit(leaving);
    // Each new call begins with the microphone on and the speaker off.
    view.change({ ...createEndedCallState(hasLeftRoom), isMuted: false, isSpeakerOn: false });
    return result;
  }

  readonly operations: CallActions = {
    joinCall: this.joinCall,
    pauseSession: this.pauseSession,
    hangup: this.hangup,
    interruptAI: () => interruptAI(this.call),
    toggleMute: () => toggleMute(this.call),
    toggleSpeaker: () => toggleSpeaker(this.call),
  };
}
