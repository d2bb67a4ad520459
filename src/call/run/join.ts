import { sensorTrack } from '@/core/analytics';
import { logger } from '@/core/diagnostics';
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
  await part.during(waitForForeground(part.signal));
  await part.during(askToNotify());
  await part.during(waitForForeground(part.signal));
  await part.during(showCallNotice(contact?.name));

  const ringsUntil = Date.now() + Math.floor(Math.random() * (LONGEST_RING_MS + 1));
  const openingLine = getCallOpeningLine({ chatId: contact?.id, contact, profile, config });
  call.view.change({
    ...NO_SESSION,
    phase: 'connecting',
    statusText: i18n.t('接听中'),
    subtitles: [],
    transcript: [],
  });

  const llmConfig = await part.during(buildCallPrompt(call.inputs));
  const voiceId = contact?.voice?.voiceId;
  const session = await part.start({ botId, llmConfig, ...(voiceId && { voiceId }) });
  call.view.change({ session });
  await part.during(showCallNotice(contact?.name, session.id));
  sensorTrack.click('create_voice_call', call.describe());
  const { uid: userId, sdkAppId, userSig, roomId } = session;
  if (!userId) return call.fail(i18n.t('会话缺少 TRTC 用户 ID'), i18n.t('进入通话失败'));

  call.view.change({ statusText: i18n.t('等待对方接受邀请...') });
  const greeting = await part.during(openingLine);
  await part.during(sleep(ringsUntil - Date.now()));

  trtcService.addListener(listenToRoom(call, part, session, greeting));
  await part.during(trtcService.enterAudioRoom({ sdkAppId, userId, userSig, roomId }));
  await part.during(trtcService.enableAudioVolumeEvaluation(VOLUME_REPORT_MS));
  await part.during(trtcService.startLocalAudio());
  await Promise.all([
    call.audio.reapplySpeaker(),
    trtcService.setAudioPlayoutVolume(PLAYOUT_VOLUME),
  ]);
}
