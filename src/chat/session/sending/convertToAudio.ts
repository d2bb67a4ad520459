import { parseMessageContent } from '@/model';
import { buildMessageFieldChange } from '@/store';
import type { OpenChat } from '../OpenChat';
import type { ConvertToAudioData } from '../types';
import { changeAndUploadMessage } from './changeMessage';

/**
 * Turns a role's text message into a voice message. The server gets the change when the audio is
 * uploaded.
 */
export async function convertToAudio(
  chat: OpenChat,
  messageId: string,
  spoken: ConvertToAudioData,
): Promise<void> {
  const shown = chat.latest.getView().messages.find(({ id }) => id === messageId);
  const shownAction = shown && parseMessageContent(shown.content);
  const hadAudio = shownAction?.type === 'voice_message' && Boolean(shownAction.remoteUrl);
  // Update the server only when the message first gets the URL of its uploaded audio. Later changes
  // concern only this device.
  const isOnlyHere = !spoken.remoteUrl || hadAudio;
  const fields = { type: 'voice_message', ...spoken };
  const change = buildMessageFieldChange(['text', 'voice_message'], fields, isOnlyHere);
  await changeAndUploadMessage(chat, messageId, change);
}
