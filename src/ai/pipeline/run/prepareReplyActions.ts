import type { Contact } from '@/model';
import { applyVoiceAndNudgeSettingsToReply } from '../../reply/applyVoiceAndNudgeSettingsToReply';
import type { RoleAction } from '../../reply/replyAction';
import { processAndCountActions } from '../limits/processAndCountActions';
import { addStickerImages } from '../stickers/replyStickers';

/**
 * Removes the actions that the role may not perform, and adds what the model cannot know, such as
 * the images of stickers. Never rejects.
 */
export async function prepareReplyActions(
  writtenActions: readonly RoleAction[],
  contact: Contact,
  profileId: string,
): Promise<RoleAction[]> {
  // The daily limits count what the role has written, even if the user never sees it, for example
  // because another reply replaces this one.
  const allowedActions = processAndCountActions(writtenActions, contact);
  const actionsWithImages = await addStickerImages(allowedActions);
  return applyVoiceAndNudgeSettingsToReply(actionsWithImages, contact, profileId);
}
