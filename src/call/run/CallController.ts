import { getServerErrorText, isRejectedByServer } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { EVENTS, listenToEvent } from '@/core/events';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import { AudioControls, trtcService } from '../room';
import { Call, STATE_WITHOUT_SESSION } from './Call';
import { hideCallNotification } from './callNotification';
import { CallSegment } from './CallSegment';
import { joinRoom } from './joinRoom';
import { monitorCall } from './monitorCall';
import type { CallEndResult, CallInputs, CallOperations } from './types';

/** Starts, pauses and ends the call of one screen. */
export class CallController {
  private readonly call: Call;
  private isScreenMounted = false;
  private hasAutoJoined = false;
  private isHangingUp = false;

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
      // React's strict mode unmounts the screen and mounts it again immediately. The call then
      // continues.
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
    if (autoJoin && !this.hasAutoJoined) void this.joinCall();
    this.hasAutoJoined = autoJoin;
  }

  private readonly joinCall = async (): Promise<void> => {
    const { call } = this;
    if (!this.isScreenMounted) return;
    if (call.segment) void this.pauseSession();
    const segment = new CallSegment();
    call.segment = segment;
    try {
      await joinRoom(call, segment);
    } catch (error) {
      if (segment.signal.aborted) return;
      logger.error('[TRTC] joinCall failed', error);
      const statusText = i18n.t('进入通话失败');
      const serverMessage = getServerErrorText(error);
      call.fail(serverMessage ? i18n.t(serverMessage) : statusText, statusText);
      this.view.change({ startRejected: isRejectedByServer(error, [400]) });
    }
  };

  private readonly pauseSession = async (): Promise<CallEndResult> => {
    const result = this.endSegment();
    const leaving = trtcService.exitRoom();
    this.view.change({
      ...STATE_WITHOUT_SESSION,
      phase: 'ended',
      statusText: i18n.t('通话已结束'),
    });
    try {
      await leaving;
    } catch (error) {
      logger.error('[TRTC] pauseSession failed', error);
    }
    return result;
  };

  private readonly hangup = async (): Promise<CallEndResult> => {
    const { call, view } = this;
    const result = this.endSegment();
    if (this.isHangingUp) return result;
    this.isHangingUp = true;
    const leaving = trtcService.cleanup();
    if (view.getState().phase !== 'ended') view.change({ phase: 'ending' });
    view.change({ statusText: i18n.t('正在结束通话...') });
    try {
      await leaving;
      view.change({ ...STATE_WITHOUT_SESSION, phase: 'ended', statusText: i18n.t('通话已结束') });
    } catch (error) {
      logger.error('[TRTC] cleanup failed', error);
      const statusText = i18n.t('结束通话失败');
      view.change({ ...STATE_WITHOUT_SESSION, phase: 'error', errorText: statusText, statusText });
    } finally {
      // Reset the audio controls, because the next call gets a new room, in which the microphone is
      // on and the speaker is off.
      call.audio = new AudioControls();
      view.change({ isMuted: false, isSpeakerOn: false });
      this.isHangingUp = false;
    }
    return result;
  };

  /**
   * Ends the current segment without waiting for the server, so that hanging up also works offline.
   */
  private endSegment(): CallEndResult {
    const { call } = this;
    const result = call.segment?.end() ?? { duration: 0 };
    call.segment = undefined;
    hideCallNotification();
    return result;
  }

  private readonly interruptAI = async (): Promise<boolean> => {
    const { view, segment, inputs } = this.call;
    const { uid, taskId } = segment?.session ?? {};
    if (view.getState().phase !== 'joined' || !uid || !taskId) return false;
    try {
      await trtcService.sendInterrupt({ sender: uid, botId: inputs.botId });
      view.change({ statusText: i18n.t('正在听') });
      return true;
    } catch (error) {
      logger.error('[TRTC] interruptAI failed', error);
      view.change({ statusText: i18n.t('打断失败，请重试') });
      return false;
    }
  };

  private readonly toggleMute = async (): Promise<void> => {
    const { view, audio } = this.call;
    try {
      const isMuted = await audio.toggleMute();
      const unmutedText = view.getState().phase === 'joined' ? i18n.t('通话中') : i18n.t('接听中');
      view.change({ isMuted, statusText: isMuted ? i18n.t('麦克风已静音') : unmutedText });
    } catch (error) {
      logger.error('[TRTC] toggleMute failed', error);
      // Show the failure as a toast, because the screen hides the status text of a connected call.
      toast.error(i18n.t('切换静音失败'));
    }
  };

  private readonly toggleSpeaker = async (): Promise<void> => {
    const { view, audio } = this.call;
    try {
      const isSpeakerOn = await audio.toggleSpeaker();
      const statusText = isSpeakerOn ? i18n.t('扬声器已开启') : i18n.t('听筒模式');
      view.change({ isSpeakerOn, statusText });
    } catch (error) {
      logger.error('[TRTC] toggleSpeaker failed', error);
      toast.error(i18n.t('切换扬声器失败'));
    }
  };

  readonly operations: CallOperations = {
    joinCall: this.joinCall,
    pauseSession: this.pauseSession,
    hangup: this.hangup,
    interruptAI: this.interruptAI,
    toggleMute: this.toggleMute,
    toggleSpeaker: this.toggleSpeaker,
  };
}
