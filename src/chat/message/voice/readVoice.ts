import type { UserVoiceAction, VoiceMessageAction } from '@/model';

/** What a role says, or what the user has recorded. */
export type VoiceAction = VoiceMessageAction | UserVoiceAction;

export interface Voice {
  isUser: boolean;
  /** The recording is uploaded or written down. */
  isProcessing: boolean;
  isFailed: boolean;
  /** What is said. */
  text?: string;
  /** Where the storage keeps the sound. */
  path?: string;
  /** It can be heard again, so that it can be quoted. */
  isQuotable: boolean;
}

/** The same of both kinds of voice messages. */
export function readVoice(m: VoiceAction): Voice {
  const isUser = m.type === 'user_voice';
  const path = isUser ? m.qiniuUrl : m.remoteUrl;
  const isReady = !isUser || m.status === 'completed';
  return {
    isUser,
    isProcessing: isUser && (m.status === 'uploading' || m.status === 'recognizing'),
    isFailed: isUser && m.status === 'failed',
    text: isUser ? m.completion : m.content,
    path,
    isQuotable: isReady && Boolean(m.url || path) && typeof m.duration === 'number',
  };
}
