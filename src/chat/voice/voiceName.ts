import { truncate } from '@/core/app';
import { checkText } from '@/core/moderation';

export const MAX_VOICE_NAME_LENGTH = 20;

export const truncateVoiceName = (name: string): string => truncate(name, MAX_VOICE_NAME_LENGTH);

type VoiceNameProblem = 'empty' | 'sensitive';

/** Translation keys of the messages about a name that is not allowed. */
export const VOICE_NAME_PROBLEM_TEXTS: Record<VoiceNameProblem, string> = {
  empty: '请输入音色名称',
  sensitive: '音色名称包含敏感词，请修改后重试',
};

/**
 * Resolves to the reason why a name is not allowed for a voice, or to undefined if the name is
 * allowed. Rejects if moderation is unavailable.
 */
export async function findVoiceNameProblem(name: string): Promise<VoiceNameProblem | undefined> {
  if (!name) return 'empty';
  const { isApproved } = await checkText(name, 'NICKNAME_INPUT');
  return isApproved ? undefined : 'sensitive';
}
