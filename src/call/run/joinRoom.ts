import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import { getCallOpeningLine } from '../prompts';
import { trtcService } from '../room';
import type { AiConversationSession } from '../session';
import { buildCallPrompt } from './buildCallPrompt';
import { INITIAL_CALL_SEGMENT_STATE, type Call } from './Call';
import { showCallNotification, updateTokenOfCallNotification } from './callNotification';
import type { CallSegment } from './CallSegment';
import { createCallRoomListener } from './createCallRoomListener';
import { prepareCallNotification } from './prepareCallNotification';
import { startHeartbeat } from './startHeartbeat';

/**
 * The max time for which the call rings, in milliseconds. The actual time is random, to imitate a
 * person who needs a moment to answer.
 */
const MAX_RING_MS = 7000;
const VOLUME_REPORT_INTERVAL_MS = 500;
const PLAYBACK_VOLUME = 110;

/** Thrown if the server has sent no user id, without which the user cannot enter the room. */
export class MissingUserIdError extends Error {}

const delay = (ms: number) => new Promise((resolve) => setTimeout(resolve, Math.max(0, ms)));

/**
 * Connects the call, at its beginning or after a pause. Rejects if `segment` ends or a step fails.
 * After a failed step, the caller must end `segment`, to stop the session on the server.
 */
export async function joinRoom(call: Call, segment: CallSegment): Promise<void> {
  const { botId, contact, profile, config } = call.inputs;
  await prepareCallNotification(segment, contact?.name);

  const ringsUntil = performance.now() + Math.floor(Math.random() * (MAX_RING_MS + 1));
  // Request the greeting early, so that the model writes it while the call is still ringing. This
  // promise never rejects, so it needs no error handler if the user hangs up.
  const greetingRequest = getCallOpeningLine({ chatId: contact?.id, contact, profile, config });
  call.view.change({
    ...INITIAL_CALL_SEGMENT_STATE,
    phase: 'connecting',
    statusText: i18n.t('接听中'),
    // After a pause, begin a new transcript. The earlier part has its own record in the chat.
    subtitles: [],
    transcript: [],
  });

  const llmConfig = await buildCallPrompt(call.inputs);
  const voiceId = contact?.voice?.voiceId || undefined;
  const aiSession = await segment.startAiSession({ botId, llmConfig, voiceId });
  call.view.change({ session: aiSession });
  await segment.run(() => keepSessionAlive(call, segment, aiSession));
  sensorTrack.click('create_voice_call', call.getTrackProperties());

  const { uid: userId, sdkAppId, userSig, roomId } = aiSession;
  if (!userId) throw new MissingUserIdError();

  call.view.change({ statusText: i18n.t('等待对方接受邀请...') });
  const greeting = await greetingRequest;
  await segment.run(
    () => delay(ringsUntil - performance.now()),
    // There is no need to remove this listener. It is removed when another listener replaces it, or
    // when the room is released.
    () => trtcService.addListener(createCallRoomListener(call, segment, aiSession, greeting)),
    () => trtcService.enterAudioRoom({ sdkAppId, userId, userSig, roomId }),
    () => trtcService.enableAudioVolumeEvaluation(VOLUME_REPORT_INTERVAL_MS),
    () => trtcService.startLocalAudio(),
    // Entering the room may have changed the sound output, so select the speaker or earpiece again.
    () => trtcService.setSpeakerEnabled(call.view.getState().isSpeakerOn),
    () => trtcService.setAudioPlayoutVolume(PLAYBACK_VOLUME),
  );
}

/**
 * Sends heartbeats to the server until the segment ends. Also passes the session to the service of
 * the notification, which sends heartbeats even while Android suspends the app's JavaScript.
 */
function keepSessionAlive(
  call: Call,
  segment: CallSegment,
  { id }: AiConversationSession,
): Promise<void> {
  const notification = { roleName: call.inputs.contact?.name, conversationId: id };
  startHeartbeat(id, segment.signal, (minutesLeft) => {
    if (minutesLeft <= 0) call.view.change({ quotaExhausted: true });
    updateTokenOfCallNotification(notification);
  });
  return showCallNotification(notification);
}
