import { getFailureMessage, trackRunningUpload } from '@/ai';
import { sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { isInsufficientBalanceError, showInsufficientBalance } from '@/core/balance';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import type { ChatController } from '../ChatController';
import type { SendMessageResult } from '../sending/sendMessage';
import { deleteMessagesFromDeviceOnly } from '../sending/storeMessages';
import { MEDIA_PROCESSING_CONFIG_BY_TYPE } from './mediaProcessingConfig';
import type { MediaType } from './types';
import { updateRecognitionMessage } from './updateRecognitionMessage';

export interface MediaChat {
  chat: ChatController;
  /** Called after `removeMediaMessage` has removed a message. */
  onRemoved?: () => void;
  chatProperties?: AnalyticsProperties;
}

/**
 * Calls `upload` as soon as the new message is stored, and resolves when `upload` has ended. If the
 * message cannot be stored, removes it and uploads nothing. Never rejects: if `upload` rejects,
 * marks the message as failed, so that the user can retry.
 */
export async function runMediaUpload(
  mediaChat: MediaChat,
  { message, stored }: SendMessageResult,
  type: MediaType,
  upload: () => Promise<void>,
): Promise<void> {
  const { id } = message;
  await trackRunningUpload(id, async () => {
    const result = await stored;
    if (result === 'failed') {
      removeMediaMessage(mediaChat, id);
      toast.error(i18n.t(MEDIA_PROCESSING_CONFIG_BY_TYPE[type].textKeys.notSent));
      return;
    }
    try {
      await upload();
    } catch (error) {
      await markMediaAsFailed(mediaChat, id, type, error);
    }
  });
}

/** Removes a message that could not be stored, or whose image was refused. */
export function removeMediaMessage({ chat, onRemoved }: MediaChat, id: string): void {
  deleteMessagesFromDeviceOnly(chat, [id]);
  onRemoved?.();
}

/** Never rejects, because `updateRecognitionMessage` never does. */
async function markMediaAsFailed(
  { chat, chatProperties }: MediaChat,
  id: string,
  type: MediaType,
  error: unknown,
): Promise<void> {
  if (chat.session.aborted) return;
  const { name, textKeys } = MEDIA_PROCESSING_CONFIG_BY_TYPE[type];
  const errorMsg = getFailureMessage(error, textKeys.notSent);
  await updateRecognitionMessage(chat, id, { status: 'failed', errorMsg });
  sensorTrack.click(`upload_${name}_failed`, {
    ...chatProperties,
    content_info: { content: errorMsg, type: name.toUpperCase() },
  });
  if (isInsufficientBalanceError(error)) showInsufficientBalance(error);
}
