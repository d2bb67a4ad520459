import { getServerErrorText, isRejectedByServer } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { EVENTS, listenToEvent } from '@/core/events';
import { i18n } from '@/core/i18n';
import { trtcService } from '../room';
import { INITIAL_CALL_SEGMENT_STATE, type Call } from './Call';
import { joinRoom, MissingUserIdError } from './joinRoom';
import type { CallEndResult } from './types';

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
  const statusText = i18n.t('进入通话失败');
  const textOrKey = error instanceof MissingUserIdError ? error.message : getServerErrorText(error);
  const errorText = textOrKey ? i18n.t(textOrKey) : statusText;
  call.fail(errorText, statusText, { startRejected: isRejectedByServer(error, [400]) });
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

/** Ends the call. After a pause, returns the result of the part before the pause. */
export async function hangup(call: Call): Promise<CallEndResult> {
  const { view } = call;
  const result = call.endSegment();
  const leaving = trtcService.cleanup();
  // A paused call already counts as ended, so do not show again that it is ending.
  if (view.getState().phase !== 'ended') {
    view.change({ phase: 'ending', statusText: i18n.t('正在结束通话...') });
  }
  // Each new call begins with the microphone on and the speaker off.
  view.change({ isMuted: false, isSpeakerOn: false });
  await showEndAfterLeavingRoom(call, leaving);
  return result;
}

/**
 * Shows that the call has ended, or an error if the app could not leave the room, because the
 * microphone may then still be on.
 */
async function showEndAfterLeavingRoom(call: Call, leaving: Promise<void>): Promise<void> {
  const hasLeftRoom = await leaving.then(
    () => true,
    (error) => {
      logger.error('[TRTC] leaving the room failed', error);
      return false;
    },
  );
  // If the call has continued in the meantime, keep the state of its new segment.
  if (call.isRunning) return;
  const statusText = i18n.t(hasLeftRoom ? '通话已结束' : '结束通话失败');
  call.view.change({
    ...INITIAL_CALL_SEGMENT_STATE,
    phase: hasLeftRoom ? 'ended' : 'error',
    errorText: hasLeftRoom ? undefined : statusText,
    statusText,
  });
}

/** Ends the call when the user signs out. Returns a function that stops listening. */
export const hangUpOnSignOut = (call: Call): (() => void) =>
  listenToEvent(EVENTS.LOGOUT, () => {
    void hangup(call);
    call.view.change({ subtitles: [], transcript: [] });
  });
