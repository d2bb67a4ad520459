import { isAwaitingModeration } from '@/ai';
import { getChatSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import type { LocalMessage } from '@/model';
import { toast } from '@/platform/toast';
import type { ChatController } from '../ChatController';
import type { ModerationVerdict } from './moderateText';
import { moveTextsToComposer } from './moveTextsToComposer';
import { startUploadOfApprovedTexts } from './startUploadOfApprovedTexts';
import { readStoredMessages } from './storeMessages';
import { showMessagesAsWaitingForUpload } from './uploadStates';

export interface ModeratedText {
  /** The message as it was sent to moderation. The verdict applies only to this content. */
  text: LocalMessage;
  verdict: ModerationVerdict;
}

/**
 * Uploads approved texts, and moves refused texts back to the composer. Resolves to the texts that
 * the user has edited in the meantime, which must be moderated again.
 */
export async function applyModerationVerdicts(
  chat: ChatController,
  moderated: ModeratedText[],
): Promise<{ editedTexts: LocalMessage[] }> {
  const clearSignal = getChatSignal(chat.chatId);
  await moveRefusedTextsToComposer(chat, moderated);
  const currentTexts = await readTextsAwaitingModeration(chat, moderated);
  // If the chat was cleared meanwhile, storing the approval would bring its texts back.
  if (chat.session.aborted || clearSignal.aborted) return { editedTexts: [] };

  const editedTexts: LocalMessage[] = [];
  const approvedTexts: LocalMessage[] = [];
  const uncheckedTexts: LocalMessage[] = [];
  for (const { text, verdict } of moderated) {
    const current = currentTexts.find(({ id }) => id === text.id);
    if (!current) continue;
    if (current.content !== text.content) editedTexts.push(current);
    else if (verdict === 'approved') approvedTexts.push(current);
    else if (verdict === 'unknown') uncheckedTexts.push(current);
  }
  showMessagesAsWaitingForUpload(chat, uncheckedTexts);
  await startUploadOfApprovedTexts(chat, approvedTexts);
  return { editedTexts };
}

async function moveRefusedTextsToComposer(
  chat: ChatController,
  moderated: ModeratedText[],
): Promise<void> {
  const refused = moderated.filter(({ verdict }) => ['refused', 'rejected'].includes(verdict));
  const moved = await moveTextsToComposer(
    chat,
    refused.map(({ text }) => text),
  );
  // For rejected texts, the API client has already shown the reason, so show no second toast.
  const needsToast = refused.some(
    ({ text, verdict }) => verdict === 'refused' && moved.includes(text),
  );
  if (needsToast) toast.error(i18n.t('内容包含敏感词，请修改后重试'));
}

/** Returns the current versions of the texts, without deleted ones. */
async function readTextsAwaitingModeration(
  chat: ChatController,
  moderated: ModeratedText[],
): Promise<LocalMessage[]> {
  if (chat.isOnScreen()) return chat.getView().messages.filter(isAwaitingModeration);
  // A closed chat may lack edits, so read its texts from the device.
  const stored = await readStoredMessages(
    chat.chatId,
    moderated.map(({ text }) => text),
  );
  // If the user has opened the chat again, prefer the shown texts, because they may contain edits
  // that the database is still storing.
  const isReopened = chat.topmost.isOnScreen();
  const current = isReopened
    ? stored.map((text) => chat.findShownMessage(text.id) ?? text)
    : stored;
  return current.filter(isAwaitingModeration);
}
