import { readContent } from '@/model';
import { changeFields } from '@/store';
import type { OpenChat } from '../OpenChat';
import type { ConvertToAudioData } from '../types';
import { changeEverywhere } from './changeMessage';

/** Makes a role's text a spoken one. The server hears of it once the sound is in the storage. */
export async function convertToAudio(
  chat: OpenChat,
  messageId: string,
  spoken: ConvertToAudioData,
): Promise<void> {
  const shown = chat.latest.getView().messages.find(({ id }) => id === messageId);
  const said = shown && readContent(shown.content);
  const hadSound = said?.type === 'voice_message' && Boolean(said.remoteUrl);
  // A role's words go ahead of its voice.
  const isOnlyHere = !spoken.remoteUrl || hadSound;
  const fields = { type: 'voice_message', ...spoken };
  const change = changeFields(['text', 'voice_message'], fields, isOnlyHere);
  await changeEverywhere(chat, messageId, change);
}
