import type { RoleVoiceMessageContent, UserVoiceMessageContent } from '@/model';

/*
 * Converts the user's recordings. Their type is "user_voice" on the device and "voice_message" on
 * the server. The same applies to the original content of recalled messages.
 */

export const convertVoiceMessageForServer = (action: unknown): unknown =>
  convertIfVoiceMessage<UserVoiceMessageContent>(action, 'user_voice', (voice) => ({
    type: 'voice_message',
    content: voice.completion ?? '',
    remoteUrl: voice.qiniuUrl ?? undefined,
    duration: voice.duration ?? undefined,
    convertedAt: voice.convertedAt ?? undefined,
  }));

export const convertVoiceMessageFromServer = (action: unknown): unknown =>
  convertIfVoiceMessage<RoleVoiceMessageContent>(action, 'voice_message', (voice) => ({
    type: 'user_voice',
    url: voice.url ?? '',
    qiniuUrl: voice.remoteUrl,
    completion: voice.content,
    duration: voice.duration ?? 0,
    convertedAt: voice.convertedAt,
    status: 'completed',
  }));

/**
 * Converts a voice message between the format of this device and the format of the server, even if
 * the message was recalled (taken back). Returns all other content unchanged.
 */
function convertIfVoiceMessage<Voice>(
  action: unknown,
  voiceType: string,
  convert: (voice: Voice) => object,
): unknown {
  if (typeof action !== 'object' || !action) return action;
  const { type, originalPayload } = action as { type?: unknown; originalPayload?: unknown };
  if (type === voiceType) return convert(action as Voice);
  if (type !== 'recalled_message') return action;
  return { ...action, originalPayload: convertIfVoiceMessage(originalPayload, voiceType, convert) };
}
