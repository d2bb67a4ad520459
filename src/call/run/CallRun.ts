import { getServerWords, isRefused } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { EVENTS, listen } from '@/core/events';
import { i18n } from '@/core/i18n';
import { AudioControls, trtcService } from '../room';
import { Call, NO_SESSION } from './Call';
import { interruptAI, toggleMute, toggleSpeaker } from './callControls';
import { hideCallNotice } from './callNotice';
import { CallPart } from './CallPart';
import { join } from './join';
import type { CallEndResult, CallInputs, CallOperations } from './types';
import { watchOver } from './watchOver';

/** The call of one screen, from the first ring to the hang-up. */
export class CallRun {
  private readonly call: Call;
  private isOnScreen = false;
  private hasAutoJoined = false;
  private isHangingUp = false;

  constructor(inputs: CallInputs) {
    this.call = new Call(inputs);
    watchOver(this.call);
  }

  get view() {
    return this.call.view;
  }

  /** The screen is there, until it calls the returned function. */
  readonly open = (): (() => void) => {
    this.isOnScreen = true;
    const stopListening = listen(EVENTS.LOGOUT, () => {
      void this.hangup();
      this.view.change({ subtitles: [], transcript: [] });
    });
    return () => {
      this.isOnScreen = false;
      stopListening();
      // React may undo an effect only to run it again at once, and then the call goes on.
      queueMicrotask(() => {
        if (!this.isOnScreen) void this.hangup();
      });
    };
  };

  /** What is new counts from now on, and never disturbs a call that runs. */
  update(inputs: CallInputs): void {
    this.call.inputs = inputs;
    const { autoJoin = true } = inputs;
    if (autoJoin && !this.hasAutoJoined) void this.joinCall();
    this.hasAutoJoined = autoJoin;
  }

  private readonly joinCall = async (): Promise<void> => {
    const { call } = this;
    if (!this.isOnScreen) return;
    if (call.part) void this.pauseSession();
    const part = new CallPart();
    call.part = part;
    try {
      await join(call, part);
    } catch (error) {
      if (part.signal.aborted) return;
      logger.error('[TRTC] joinCall failed', error);
      const statusText = i18n.t('进入通话失败');
      const words = getServerWords(error);
      call.fail(words ? i18n.t(words) : statusText, statusText);
      this.view.change({ startRejected: isRefused(error, [400]) });
    }
  };

  private readonly pauseSession = async (): Promise<CallEndResult> => {
    const result = this.endPart();
    const leaving = trtcService.exitRoom();
    this.view.change({ ...NO_SESSION, phase: 'ended', statusText: i18n.t('通话已结束') });
    await leaving.catch((error) => logger.error('[TRTC] pauseSession failed', error));
    return result;
  };

  private readonly hangup = async (): Promise<CallEndResult> => {
    const { call, view } = this;
    const result = this.endPart();
    if (this.isHangingUp) return result;
    this.isHangingUp = true;
    const leaving = trtcService.cleanup();
    if (view.getState().phase !== 'ended') view.change({ phase: 'ending' });
    view.change({ statusText: i18n.t('正在结束通话...') });
    try {
      await leaving;
      view.change({ ...NO_SESSION, phase: 'ended', statusText: i18n.t('通话已结束') });
    } catch (error) {
      logger.error('[TRTC] cleanup failed', error);
      const statusText = i18n.t('结束通话失败');
      view.change({ ...NO_SESSION, phase: 'error', errorText: statusText, statusText });
    }
    // The room forgets with its end that it was muted.
    call.audio = new AudioControls();
    view.change({ isMuted: false, isSpeakerOn: false });
    this.isHangingUp = false;
    return result;
  };

  /** Nothing waits for the server here: to hang up works at once, whatever the network does. */
  private endPart(): CallEndResult {
    const { call } = this;
    const result = call.part?.end() ?? { duration: 0 };
    call.part = undefined;
    hideCallNotice();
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
