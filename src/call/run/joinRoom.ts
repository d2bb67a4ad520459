import { AppState } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { voiceCallForegroundService } from '@/platform/call-service';
import { getCallOpeningLine } from '../prompts';
import { trtcService } from '../room';
import type { AiConversationSession } from '../session';
import { buildCallPrompt } from './buildCallPrompt';
import { INITIAL_SESSION_STATE, type Call } from './Call';
import { showCallNotification } from './callNotification';
import type { CallSegment } from './CallSegment';
import { createCallRoomListener } from './createCallRoomListener';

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
 * Connects the call: requests a session, rings, enters the room and turns the microphone on.
 * Rejects if a step fails or the segment ends. The caller must then end the segment, which also
 * stops the session on the server.
 *
 * In this file, wait for requests and timers only with methods of `segment`, such as
 * `rejectIfEnded`. Otherwise, the next step would still run after the user has hung up.
 */
export async function joinRoom(call: Call, segment: CallSegment): Promise<void> {
  const { contact, profile, config } = call.inputs;
  await prepareCallNotification(call, segment);

  const ringsUntil = performance.now() + Math.floor(Math.random() * (MAX_RING_MS + 1));
  // Request the greeting early, so that the model writes it while the call is still ringing.
  // `greetingRequest` never rejects, so it needs no error handler if the user hangs up before the
  // greeting is used.
  const greetingRequest = getCallOpeningLine({ chatId: contact?.id, contact, profile, config });
  call.view.change({
    ...INITIAL_SESSION_STATE,
    phase: 'connecting',
    statusText: i18n.t('接听中'),
    subtitles: [],
    transcript: [],
  });
  const session = await requestSession(call, segment);
  if (!session.uid) throw new MissingUserIdError();

  call.view.change({ statusText: i18n.t('等待对方接受邀请...') });
  const greeting = await segment.rejectIfEnded(greetingRequest);
  await segment.rejectIfEnded(delay(ringsUntil - performance.now()));
  await enterRoom(call, segment, session, greeting);
}

/** Requests the permission for notifications, and shows the notification of the call. */
async function prepareCallNotification({ inputs }: Call, segment: CallSegment): Promise<void> {
  // Android starts the notification's foreground service only while the app is in the foreground.
  // Permission dialogs can move the app to the background, so wait until the app has returned.
  await segment.runSteps([
    () => waitForForeground(segment.signal),
    requestNotificationPermission,
    () => waitForForeground(segment.signal),
    () => showCallNotification(inputs.contact?.name),
  ]);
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

async function requestSession(call: Call, segment: CallSegment): Promise<AiConversationSession> {
  const { botId, contact } = call.inputs;
  const llmConfig = await segment.rejectIfEnded(buildCallPrompt(call.inputs));
  const voiceId = contact?.voice?.voiceId || undefined;
  const session = await segment.start({ botId, llmConfig, voiceId });
  call.view.change({ session });
  // Pass the session's id to the notification. Its native service then reports to the server
  // regularly that the call is still running.
  await segment.rejectIfEnded(showCallNotification(contact?.name, session.id));
  sensorTrack.click('create_voice_call', call.getTrackProperties());
  return session;
}

async function enterRoom(
  call: Call,
  segment: CallSegment,
  session: AiConversationSession,
  greeting: string,
): Promise<void> {
  const { uid: userId, sdkAppId, userSig, roomId } = session;
  // There is no need to remove this listener. It is removed when another listener replaces it, or
  // when the room is released.
  trtcService.addListener(createCallRoomListener(call, segment, session, greeting));
  await segment.runSteps([
    () => trtcService.enterAudioRoom({ sdkAppId, userId, userSig, roomId }),
    () => trtcService.enableAudioVolumeEvaluation(VOLUME_REPORT_INTERVAL_MS),
    () => trtcService.startLocalAudio(),
    () =>
      Promise.all([
        call.audio.reapplySpeaker(),
        trtcService.setAudioPlayoutVolume(PLAYBACK_VOLUME),
      ]),
  ]);
}
