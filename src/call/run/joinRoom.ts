import { AppState } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import type { CallRoomParams } from '@/platform/call-room';
import { voiceCallForegroundService } from '@/platform/call-service';
import { getCallOpeningLine } from '../prompts';
import { trtcService } from '../room';
import type { AiConversationSession } from '../session';
import { buildCallPrompt } from './buildCallPrompt';
import { INITIAL_CALL_SEGMENT_STATE, type Call } from './Call';
import { showCallNotification, updateTokenOfCallNotification } from './callNotification';
import type { CallSegment } from './CallSegment';
import { createCallRoomListener } from './createCallRoomListener';
import { startHeartbeat } from './startHeartbeat';

/**
 * The max time for which the call rings, in milliseconds. The actual time is random, to imitate a
 * person who needs a moment to answer.
 */
const MAX_RING_MS = 7000;
const VOLUME_REPORT_INTERVAL_MS = 500;
const PLAYBACK_VOLUME = 110;

/**
 * Thrown if a session has no user id, without which the user cannot enter the room. The message is a
 * translation key, because the screen shows it.
 */
export class MissingUserIdError extends Error {
  constructor() {
    super('会话缺少 TRTC 用户 ID');
  }
}

const delay = (ms: number) => new Promise((resolve) => setTimeout(resolve, Math.max(0, ms)));

/**
 * Connects the call, at its beginning or after a pause. Rejects if `segment` ends or a step fails.
 * After a failed step, the caller must end `segment`, to stop the session on the server.
 *
 * No step may run after the user has hung up. So each `await` must reject if `segment` has ended,
 * for example with `segment.rejectIfEnded`.
 */
export async function joinRoom(call: Call, segment: CallSegment): Promise<void> {
  const { contact, profile, config } = call.inputs;
  await prepareCallNotification(segment, contact?.name);

  const ringsUntil = performance.now() + Math.floor(Math.random() * (MAX_RING_MS + 1));
  // Request the greeting early, so that the model writes it while the call is still ringing.
  // `greetingRequest` never rejects, so it needs no error handler if the user hangs up before the
  // greeting is used.
  const greetingRequest = getCallOpeningLine({ chatId: contact?.id, contact, profile, config });
  call.view.change({
    ...INITIAL_CALL_SEGMENT_STATE,
    phase: 'connecting',
    statusText: i18n.t('接听中'),
    // After a pause, begin a new transcript. The earlier part has its own record in the chat.
    subtitles: [],
    transcript: [],
  });
  const aiSession = await startAiCallSession(call, segment);
  const { uid: userId, sdkAppId, userSig, roomId } = aiSession;
  if (!userId) throw new MissingUserIdError();

  call.view.change({ statusText: i18n.t('等待对方接受邀请...') });
  const greeting = await segment.rejectIfEnded(greetingRequest);
  await segment.rejectIfEnded(delay(ringsUntil - performance.now()));
  // There is no need to remove this listener. It is removed when another listener replaces it, or
  // when the room is released.
  trtcService.addListener(createCallRoomListener(call, segment, aiSession, greeting));
  await enterRoom(call, segment, { sdkAppId, userId, userSig, roomId });
}

/** Requests the permission for notifications, and shows the notification of the call. */
async function prepareCallNotification(segment: CallSegment, roleName?: string): Promise<void> {
  // Android starts the notification's foreground service only while the app is in the foreground.
  // Permission dialogs can move the app to the background, so wait until the app has returned.
  await segment.rejectIfEnded(waitForForeground(segment.signal));
  await segment.rejectIfEnded(requestNotificationPermission());
  await segment.rejectIfEnded(waitForForeground(segment.signal));
  await segment.rejectIfEnded(showCallNotification({ roleName }));
}

async function requestNotificationPermission(): Promise<void> {
  try {
    await voiceCallForegroundService.requestNotificationPermission();
  } catch (error) {
    logger.warning('[TRTC] request notification permission failed', error);
  }
}

/**
 * Resolves when the app is in the foreground, or when the signal is aborted. In browsers, the
 * foreground is a visible tab.
 */
function waitForForeground(signal: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    if (signal.aborted || AppState.currentState === 'active') {
      resolve();
      return;
    }
    const finish = () => {
      subscription.remove();
      signal.removeEventListener('abort', finish);
      resolve();
    };
    const subscription = AppState.addEventListener('change', (state) => {
      if (state === 'active') finish();
    });
    signal.addEventListener('abort', finish);
  });
}

async function startAiCallSession(
  call: Call,
  segment: CallSegment,
): Promise<AiConversationSession> {
  const { botId, contact } = call.inputs;
  const llmConfig = await segment.rejectIfEnded(buildCallPrompt(call.inputs));
  const voiceId = contact?.voice?.voiceId || undefined;
  const aiSession = await segment.startAiSession({ botId, llmConfig, voiceId });
  call.view.change({ session: aiSession });
  const notification = { roleName: contact?.name, conversationId: aiSession.id };
  startHeartbeat(aiSession.id, segment.signal, (minutesLeft) => {
    if (minutesLeft <= 0) call.view.change({ quotaExhausted: true });
    updateTokenOfCallNotification(notification);
  });
  // Pass the session's id to the notification's native service, which sends heartbeats even while
  // Android suspends the app's JavaScript.
  await segment.rejectIfEnded(showCallNotification(notification));
  sensorTrack.click('create_voice_call', call.getTrackProperties());
  return aiSession;
}

async function enterRoom(call: Call, segment: CallSegment, params: CallRoomParams): Promise<void> {
  await segment.rejectIfEnded(trtcService.enterAudioRoom(params));
  await segment.rejectIfEnded(trtcService.enableAudioVolumeEvaluation(VOLUME_REPORT_INTERVAL_MS));
  await segment.rejectIfEnded(trtcService.startLocalAudio());
  // Entering the room may have changed the sound output, so select the speaker or earpiece again.
  await segment.rejectIfEnded(
    Promise.all([
      trtcService.setSpeakerEnabled(call.view.getState().isSpeakerOn),
      trtcService.setAudioPlayoutVolume(PLAYBACK_VOLUME),
    ]),
  );
}
