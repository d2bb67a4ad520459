import type { UserVoiceAction, VoiceMessageAction } from '@/model';

/*
 * A user's recording is a "user_voice" on the device and a "voice_message" on the server, also
 * inside a message that the user took back.
 */

export const toServerVoice = (action: unknown): unknown =>
  convert<UserVoiceAction>(action, 'user_voice', (voice) => ({
    type: 'voice_message',
    content: voice.completion ?? '',
    remoteUrl: voice.qiniuUrl ?? undefined,
    duration: voice.duration ?? undefined,
    convertedAt: voice.convertedAt ?? undefined,
  }));

export const toDeviceVoice = (action: unknown): unknown =>
  convert<VoiceMessageAction>(action, 'voice_message', (voice) => ({
    type: 'user_voice',
    url: voice.url ?? '',
    qiniuUrl: voice.remoteUrl,
    completion: voice.content,
    duration: voice.duration ?? 0,
    convertedAt: voice.convertedAt,
    status: 'completed',
  }));

function convert<Voice>(action: unknown, type: string, change: (voice: Voice) => object): unknown {
  if (typeof action !== 'object' || !action) return action;
  const { type: own, originalPayload } = action as { type?: unknown; originalPayload?: unknown };
  if (own === type) return change(action as Voice);
  if (own !== 'recalled_message') return action;
  return { ...action, originalPayload: convert(originalPayload, type, change) };
}
