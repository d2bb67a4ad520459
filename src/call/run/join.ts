import { sensorTrack } from '@/core/analytics';
import { logger } from '@/core/diagnostics';
import { rejectIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { callService } from '@/platform/call-service';
import { getCallOpeningLine } from '../prompts';
import { trtcService } from '../room';
import { buildCallPrompt } from './buildCallPrompt';
import { NO_SESSION, type Call } from './Call';
import { showCallNotice } from './callNotice';
import type { CallPart } from './CallPart';
import { listenToRoom } from './listenToRoom';
import { waitForForeground } from './waitForForeground';

/** The role does not pick up at once. */
const LONGEST_RING_MS = 7000;
const VOLUME_REPORT_MS = 500;
const PLAYOUT_VOLUME = 110;

const sleep = (ms: number) => new Promise((resolve) => setTimeout(resolve, Math.max(0, ms)));

async function askToNotify(): Promise<void> {
  try {
    await callService.askToNotify();
  } catch (error) {
    logger.warning('[TRTC] request notification permission failed', error);
  }
}

/** From the press to the open microphone. It rejects when the part ends before. */
export async function join(call: Call, part: CallPart): Promise<void> {
  const { botId, contact, profile, config } = call.inputs;
  const { signal } = part;
  await rejectIfAborted(signal, waitForForeground(signal));
  await rejectIfAborted(signal, askToNotify());
  await rejectIfAborted(signal, waitForForeground(signal));
  await rejectIfAborted(signal, showCallNotice(contact?.name));

  const ringsUntil = Date.now() + Math.floor(Math.random() * (LONGEST_RING_MS + 1));
  const openingLine = getCallOpeningLine({ chatId: contact?.id, contact, profile, config });
  call.view.change({
    ...NO_SESSION,
    phase: 'connecting',
    statusText: i18n.t('接听中'),
    subtitles: [],
    transcript: [],
  });

  const llmConfig = await rejectIfAborted(signal, buildCallPrompt(call.inputs));
  const voiceId = contact?.voice?.voiceId;
  const session = await part.start({ botId, llmConfig, ...(voiceId && { voiceId }) });
  call.view.change({ session });
  await rejectIfAborted(signal, showCallNotice(contact?.name, session.id));
  sensorTrack.click('create_voice_call', call.describe());
  const { uid: userId, sdkAppId, userSig, roomId } = session;
  if (!userId) return call.fail(i18n.t('会话缺少 TRTC 用户 ID'), i18n.t('进入通话失败'));

  call.view.change({ statusText: i18n.t('等待对方接受邀请...') });
  const greeting = await rejectIfAborted(signal, openingLine);
  await rejectIfAborted(signal, sleep(ringsUntil - Date.now()));

  trtcService.addListener(listenToRoom(call, part, session, greeting));
  await rejectIfAborted(signal, trtcService.enterAudioRoom({ sdkAppId, userId, userSig, roomId }));
  await rejectIfAborted(signal, trtcService.enableAudioVolumeEvaluation(VOLUME_REPORT_MS));
  await rejectIfAborted(signal, trtcService.startLocalAudio());
  await Promise.all([
    call.audio.reapplySpeaker(),
    trtcService.setAudioPlayoutVolume(PLAYOUT_VOLUME),
  ]);
}
