import type { RoleVoiceMessageContent, UserVoiceMessageContent } from '@/model';

export type AnyVoiceMessageContent = RoleVoiceMessageContent | UserVoiceMessageContent;

/** What voice messages from roles and recordings from the user have in common. */
export interface Voice {
  isUser: boolean;
  /** Whether the recording is being uploaded or transcribed. */
  isProcessing: boolean;
  isFailed: boolean;
  /** The transcript. */
  text?: string;
  /** The storage key of the uploaded file. */
  path?: string;
  /** Whether the user can quote the message. A quote needs the audio file and its duration. */
  isQuotable: boolean;
}

export function getVoiceMessageDetails(action: AnyVoiceMessageContent): Voice {
  const isUser = action.type === 'user_voice';
  const path = isUser ? action.qiniuUrl : action.remoteUrl;
  const isReady = !isUser || action.status === 'completed';
  return {
    isUser,
    isProcessing: isUser && (action.status === 'uploading' || action.status === 'recognizing'),
    isFailed: isUser && action.status === 'failed',
    text: isUser ? action.completion : action.content,
    path,
    isQuotable: isReady && Boolean(action.url || path) && typeof action.duration === 'number',
  };
}
