import { isAwaitingModeration } from '@/ai';
import { i18n } from '@/core/i18n';
import type { LocalMessage } from '@/model';
import { toast } from '@/platform/toast';
import type { ChatController } from '../ChatController';
import { isRefusedByModeration, type ModerationVerdict } from './moderateText';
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
 * the user has edited meanwhile, which must be moderated again.
 */
export async function applyModerationVerdicts(
  chat: ChatController,
  moderated: ModeratedText[],
): Promise<LocalMessage[]> {
  const refused = moderated.filter(({ verdict }) => verdict === 'refused');
  await moveRefusedTextsToComposer(chat, getTexts(refused));
  // Read the messages only now, because the user may have edited texts in the meantime. A closed
  // chat may lack these edits, so read its texts from the device.
  const currentMessages = chat.isOnScreen()
    ? chat.getView().messages
    : await readStoredMessages(chat.chatId, getTexts(moderated));
  if (chat.session.aborted) return [];
  const { approved, unchecked, edited } = groupTextsByVerdict(moderated, currentMessages);
  showMessagesAsWaitingForUpload(chat, unchecked);
  await startUploadOfApprovedTexts(chat, approved);
  return edited;
}

const getTexts = (moderated: ModeratedText[]): LocalMessage[] => moderated.map(({ text }) => text);

async function moveRefusedTextsToComposer(
  chat: ChatController,
  refused: LocalMessage[],
): Promise<void> {
  const moved = await moveTextsToComposer(chat, refused);
  // A text also counts as refused if the server has rejected the moderation request itself. The API
  // client has then already shown the reason, so show no second toast.
  if (moved.some(isRefusedByModeration)) toast.error(i18n.t('内容包含敏感词，请修改后重试'));
}

interface TextsByVerdict {
  approved: LocalMessage[];
  /** Texts that could not be moderated. */
  unchecked: LocalMessage[];
  /** Texts that the user has edited since they were sent to moderation. */
  edited: LocalMessage[];
}

/**
 * Leaves out texts that no longer wait for moderation, and unedited refused texts, which
 * `moveRefusedTextsToComposer` handles.
 */
function groupTextsByVerdict(
  moderated: ModeratedText[],
  currentMessages: LocalMessage[],
): TextsByVerdict {
  const currentTexts = new Map(
    currentMessages.filter(isAwaitingModeration).map((text) => [text.id, text]),
  );
  const result: TextsByVerdict = { approved: [], unchecked: [], edited: [] };
  for (const { text, verdict } of moderated) {
    const current = currentTexts.get(text.id);
    if (!current) continue;
    if (current.content !== text.content) result.edited.push(current);
    else if (verdict === 'approved') result.approved.push(current);
    else if (verdict === 'unknown') result.unchecked.push(current);
  }
  return result;
}
