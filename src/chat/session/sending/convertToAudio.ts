import { parseMessageContent } from '@/model';
import { buildFieldChange } from '@/store';
import type { OpenChat } from '../OpenChat';
import type { ConvertToAudioData } from '../types';
import { changeAndUploadMessage } from './changeMessage';

/**
 * Turns a role's text into a voice message. The server gets the change as soon as the audio is
 * uploaded.
 */
export async function convertToAudio(
  chat: OpenChat,
  messageId: string,
  spoken: ConvertToAudioData,
): Promise<void> {
  const shown = chat.latest.getView().messages.find(({ id }) => id === messageId);
  const said = shown && parseMessageContent(shown.content);
  const hadSound = said?.type === 'voice_message' && Boolean(said.remoteUrl);
  // The server needs only one update, with the address of the uploaded audio.
  const isOnlyHere = !spoken.remoteUrl || hadSound;
  const fields = { type: 'voice_message', ...spoken };
  const change = buildFieldChange(['text', 'voice_message'], fields, isOnlyHere);
  await changeAndUploadMessage(chat, messageId, change);
}
