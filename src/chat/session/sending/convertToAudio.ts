import { logger } from '@/core/diagnostics';
import { getGroupFields, readContent } from '@/model';
import { MessageRepository } from '@/store';
import type { OpenChat } from '../OpenChat';
import type { ConvertToAudioData } from '../types';
import { changeContent } from './changeShown';
import { uploadMessage } from './uploads';

/** Makes a role's text a spoken one. The server hears of it once the sound is in the storage. */
export async function convertToAudio(
  chat: OpenChat,
  messageId: string,
  spoken: ConvertToAudioData,
): Promise<void> {
  if (!chat.isSameSession()) return;
  const said = chat.getView().messages.find(({ id }) => id === messageId)?.content ?? '';
  const content = JSON.stringify({ type: 'voice_message', ...spoken, ...getGroupFields(said) });
  changeContent(chat, messageId, { content });
  try {
    const stored = await MessageRepository.getById(messageId);
    if (!stored || !chat.isSameSession()) return;
    const known = readContent(stored.content);
    const hadSound = known.type === 'voice_message' && known.remoteUrl;
    const isSynced = stored.syncStatus === 'synced';
    // What is not there yet goes with its new content.
    const isEdit = isSynced && Boolean(spoken.remoteUrl) && !hadSound;
    // An edit that does not get through, or is cut off with the app, goes with a later pass.
    await MessageRepository.updateContent(messageId, content, isSynced && !isEdit);
    if (isEdit) await uploadMessage(chat, { ...stored, content, syncStatus: 'pending' });
  } catch (error) {
    logger.error('Failed to update audio message in local DB:', error);
  }
}
