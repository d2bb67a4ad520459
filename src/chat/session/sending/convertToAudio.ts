import { parseMessageContent } from '@/model';
import { buildMessageFieldChange } from '@/store';
import type { ChatController } from '../ChatController';
import type { ConvertToAudioData } from '../types';
import { changeAndUploadMessage } from './changeMessageOnDevice';

/**
 * Turns a role's text message into a voice message. Only this device stores the change until the
 * audio is uploaded.
 */
export async function convertToAudio(
  chat: ChatController,
  messageId: string,
  spoken: ConvertToAudioData,
): Promise<void> {
  const shown = chat.findShownMessage(messageId);
  const shownAction = shown && parseMessageContent(shown.content);
  const hadAudio = shownAction?.type === 'voice_message' && Boolean(shownAction.remoteUrl);
  // Other devices need only the URL of the uploaded audio (`remoteUrl`), so upload only the change
  // that first adds this URL. All other changes, such as a new local path, stay on this device.
  const isOnlyHere = !spoken.remoteUrl || hadAudio;
  const fields = { type: 'voice_message', ...spoken };
  const change = buildMessageFieldChange(['text', 'voice_message'], fields, { isOnlyHere });
  await changeAndUploadMessage(chat, messageId, change);
}
