import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import { trtcService } from '../room';
import type { Call } from './Call';
import type { CallState } from './types';

/** Whether the user can mute the microphone and turn the speaker on or off. */
export const canToggleControls = ({ phase }: CallState): boolean =>
  phase === 'connecting' || phase === 'joined';

/**
 * Makes the AI agent stop talking. Resolves to whether the command was sent, and never rejects. A
 * failure needs no toast: the user hears that the agent continues, and can press the button again.
 */
export async function interruptAI({ view, segment, inputs }: Call): Promise<boolean> {
  const { uid, taskId } = segment?.aiSession ?? {};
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
}

/** Turns the microphone on or off. Never rejects: a toast shows failures. */
export async function toggleMute({ view }: Call): Promise<void> {
  // The user may press the button after the call has ended, but before the screen has disabled the
  // button.
  if (!canToggleControls(view.getState())) return;
  const isMuted = !view.getState().isMuted;
  try {
    await trtcService.setMuted(isMuted);
    const unmutedText = view.getState().phase === 'joined' ? i18n.t('通话中') : i18n.t('接听中');
    view.change({ isMuted, statusText: isMuted ? i18n.t('麦克风已静音') : unmutedText });
  } catch (error) {
    logger.error('[TRTC] toggleMute failed', error);
    toast.error(i18n.t('切换静音失败'));
  }
}

/** Switches between the speaker and the earpiece. Never rejects: a toast shows failures. */
export async function toggleSpeaker({ view }: Call): Promise<void> {
  // Ignore a press after the end of the call, as in `toggleMute`.
  if (!canToggleControls(view.getState())) return;
  const isSpeakerOn = !view.getState().isSpeakerOn;
  try {
    await trtcService.setSpeakerEnabled(isSpeakerOn);
    view.change({
      isSpeakerOn,
      statusText: isSpeakerOn ? i18n.t('扬声器已开启') : i18n.t('听筒模式'),
    });
  } catch (error) {
    logger.error('[TRTC] toggleSpeaker failed', error);
    toast.error(i18n.t('切换扬声器失败'));
  }
}
