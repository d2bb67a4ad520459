import { getServerErrorText, isRejectedByServer } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { EVENTS, listenToEvent } from '@/core/events';
import { i18n } from '@/core/i18n';
import { trtcService } from '../room';
import { INITIAL_CALL_SEGMENT_STATE, type Call } from './Call';
import { joinRoom, MissingUserIdError } from './joinRoom';
import type { CallEndResult, CallState } from './types';

/*
 * Starts, pauses and ends a voice call. None of these functions rejects, because failures appear in
 * the call's state.
 */

/** Starts the call, or continues it after a pause. Does nothing if the call is already running. */
export async function joinCall(call: Call): Promise<void> {
  if (call.isRunning) return;
  const segment = call.beginSegment();
  try {
    await joinRoom(call, segment);
  } catch (error) {
    if (!segment.signal.aborted) showJoinFailure(call, error);
  }
}

function showJoinFailure(call: Call, error: unknown): void {
  logger.error('[TRTC] joinCall failed', error);
  call.fail({
    errorText: getJoinErrorText(error),
    statusText: i18n.t('进入通话失败'),
    startRejected: isRejectedByServer(error, [400]),
  });
}

function getJoinErrorText(error: unknown): string {
  if (error instanceof MissingUserIdError) return i18n.t('会话缺少 TRTC 用户 ID');
  // The server's text may be a translation key.
  return i18n.t(getServerErrorText(error) || '进入通话失败');
}

/**
 * Pauses the call. `joinCall` can continue it, with the same settings of the microphone and the
 * speaker.
 */
export async function pauseSession(call: Call): Promise<CallEndResult> {
  const result = call.endSegment();
  await showEndAfterLeavingRoom(call, trtcService.exitRoom());
  return result;
}

/**
 * Ends the call. If the call was paused and resumed, the result covers only the time since it
 * resumed. If the call is paused now, returns the same result as `pauseSession` did.
 */
export async function hangup(call: Call): Promise<CallEndResult> {
  const { view } = call;
  const result = call.endSegment();
  // If the screen already shows that the call has ended, for example during a pause, do not go back
  // to "ending".
  if (view.getState().phase !== 'ended') {
    view.change({ phase: 'ending', statusText: i18n.t('正在结束通话...') });
  }
  // Each new call begins with the microphone on and the speaker off.
  view.change({ isMuted: false, isSpeakerOn: false });
  await showEndAfterLeavingRoom(call, trtcService.cleanup());
  return result;
}

/**
 * Waits until the app has left the room, and then shows that the call has ended. If leaving fails,
 * shows an error, because the microphone may still be on.
 */
async function showEndAfterLeavingRoom(call: Call, leaving: Promise<void>): Promise<void> {
  const { segment } = call;
  let endState: Partial<CallState>;
  try {
    await leaving;
    endState = { phase: 'ended', statusText: i18n.t('通话已结束') };
  } catch (error) {
    logger.error('[TRTC] leaving the room failed', error);
    const errorText = i18n.t('结束通话失败');
    endState = { phase: 'error', statusText: errorText, errorText };
  }
  // If a paused call has already resumed, do not overwrite the state of its new segment.
  if (call.segment !== segment) return;
  call.view.change({ ...INITIAL_CALL_SEGMENT_STATE, ...endState });
}

/** Ends the call when the user signs out. Returns a function that stops listening. */
export const hangUpOnSignOut = (call: Call): (() => void) =>
  listenToEvent(EVENTS.LOGOUT, () => {
    void hangup(call);
    call.view.change({ subtitles: [], transcript: [] });
  });
