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
import type { UnpausedCallPart } from './UnpausedCallPart';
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
 * In this file, wait for requests and timers only with methods of `unpausedPart`, such as
 * `rejectIfEnded`. Otherwise, the next step would still run after the user has hung up.
 */
export async function joinRoom(call: Call, unpausedPart: UnpausedCallPart): Promise<void> {
  const { contact, profile, config } = call.inputs;
  await prepareCallNotification(call, unpausedPart);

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
  const session = await requestAiSession(call, unpausedPart);
  if (!session.uid) throw new MissingUserIdError();

  call.view.change({ statusText: i18n.t('等待对方接受邀请...') });
  const greeting = await unpausedPart.rejectIfEnded(greetingRequest);
  await unpausedPart.rejectIfEnded(delay(ringsUntil - performance.now()));
  await enterRoom(call, unpausedPart, session, greeting);
}

/** Requests the permission for notifications, and shows the notification of the call. */
async function prepareCallNotification(
  { inputs }: Call,
  unpausedPart: UnpausedCallPart,
): Promise<void> {
  // Android starts the notification's foreground service only while the app is in the foreground.
  // Permission dialogs can move the app to the background, so wait until the app has returned.
  await unpausedPart.runSteps([
    () => waitForForeground(unpausedPart.signal),
    requestNotificationPermission,
    () => waitForForeground(unpausedPart.signal),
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

async function requestAiSession(
  call: Call,
  unpausedPart: UnpausedCallPart,
): Promise<AiConversationSession> {
  const { botId, contact } = call.inputs;
  const llmConfig = await unpausedPart.rejectIfEnded(buildCallPrompt(call.inputs));
  const voiceId = contact?.voice?.voiceId || undefined;
  const session = await unpausedPart.start({ botId, llmConfig, voiceId });
  call.view.change({ session });
  // Pass the session's id to the notification. Its native service then reports to the server
  // regularly that the call is still running.
  await unpausedPart.rejectIfEnded(showCallNotification(contact?.name, session.id));
  sensorTrack.click('create_voice_call', call.getTrackProperties());
  return session;
}

async function enterRoom(
  call: Call,
  unpausedPart: UnpausedCallPart,
  session: AiConversationSession,
  greeting: string,
): Promise<void> {
  const { uid: userId, sdkAppId, userSig, roomId } = session;
  // There is no need to remove this listener. It is removed when another listener replaces it, or
  // when the room is released.
  trtcService.addListener(createCallRoomListener(call, unpausedPart, session, greeting));
  await unpausedPart.runSteps([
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
