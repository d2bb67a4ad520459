import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { MODAL_TOAST, toast } from '@/platform/toast';
import type { VoiceProfile } from '../service/voiceApi';
import { renameVoice } from './clonedVoices';

const refuse = (text: string, id: string): false => {
  toast.error(i18n.t(text), { id, providerKey: MODAL_TOAST });
  return false;
};

/** Gives a voice its new name; false when it cannot have it, which the user was told. */
export async function submitTitle(voice: VoiceProfile, title: string): Promise<boolean> {
  if (title === voice.title) return false;
  if (!title) return refuse('请输入音色名称', 'rename-voice-empty');
  const { isApproved } = await checkText(title, 'NICKNAME_INPUT');
  if (!isApproved) return refuse('音色名称包含敏感词，请修改后重试', 'rename-voice-sensitive');
  await renameVoice(voice, title);
  return true;
}
