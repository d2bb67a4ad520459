import { addRoleMemory } from '@/ai';
import { toRoleRecallLng } from '@/ai/recall/roleRecallThoughts';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { atomStore, configAtom, getContacts } from '@/core/state';
import type { EndedCall, UserProfile } from '@/model';
import { hasChatDatabaseLock } from '@/store';
import { getVoiceChatSummary } from '../../summary';
import type { ChatController } from '../ChatController';

const findRole = (chatId: string) => getContacts().find(({ id }) => id === chatId);

/**
 * Adds a summary of a call to the role's memories. Calls `onStored` as soon as this device has
 * stored the memory. If `onStored` was not called, the caller can try again later. Resolves to
 * whether the server has stored the memory, too.
 */
export async function addCallMemory(
  chat: ChatController,
  { callRecordAction: { durationText }, transcriptText = '' }: EndedCall,
  onStored: () => void,
): Promise<boolean> {
  const calledRole = findRole(chat.chatId);
  if (!calledRole) return false;
  const { name: contactName, languageCode } = calledRole;
  const profileName = queryClient.getQueryData<UserProfile>([queryKeys.profile])?.name;
  const details = { contactName, profileName, durationText, languageCode };
  const summary = await getVoiceChatSummary(transcriptText, details, atomStore.get(configAtom));
  // Read the role a second time. While the summary was being written, the role may have got other
  // memories or been deleted. If another tab owns the chats by now, that tab writes the memory.
  const role = findRole(chat.chatId);
  if (!role || chat.session.aborted || !hasChatDatabaseLock()) return false;
  // The summary is empty if nobody has spoken, or if the request for the summary has failed.
  const defaultSummary = i18n.t('进行过一次语音通话，通话时长 {{duration}}', {
    lng: toRoleRecallLng(languageCode),
    duration: durationText,
  });
  const outcome = await addRoleMemory(summary || defaultSummary, role, onStored);
  if (outcome.kind === 'failed') {
    logger.warning('[CallRecord] createChatMemory failed', outcome.error);
  }
  return outcome.kind === 'sent';
}
