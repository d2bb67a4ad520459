import type { UserVoiceAction, VoiceMessageAction } from '@/model';

/** A voice message from a role, or a recording of the user. */
export type VoiceAction = VoiceMessageAction | UserVoiceAction;

export interface Voice {
  isUser: boolean;
  /** Whether the recording is being uploaded or transcribed. */
  isProcessing: boolean;
  isFailed: boolean;
  /** The transcript. */
  text?: string;
  /** The key of the uploaded file in the storage. */
  path?: string;
  /** Whether the message can be quoted. Only if the audio and its duration are known. */
  isQuotable: boolean;
}

/** Returns the common properties of roles' voice messages and the user's recordings. */
export function readVoice(action: VoiceAction): Voice {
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
