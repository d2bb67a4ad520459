import { rememberFact } from '@/ai';
import { toRoleRecallLng } from '@/ai/recall/roleRecallThoughts';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { configAtom, getContacts, store } from '@/core/state';
import type { CallParams, UserProfile } from '@/model';
import { ownsChats } from '@/store';
import { getVoiceChatSummary } from '../../summary';
import type { OpenChat } from '../OpenChat';

const findRole = (chatId: string) => getContacts().find(({ id }) => id === chatId);

/**
 * Gives the role a memory of a call, in the role's language. Answers whether the server knows it.
 * `onStored` is called in the same moment in which this device has it.
 */
export async function rememberCall(
  chat: OpenChat,
  { callRecordAction: { durationText }, transcriptText = '' }: CallParams,
  onStored: () => void,
): Promise<boolean> {
  const profileName = queryClient.getQueryData<UserProfile>([queryKeys.profile])?.name;
  const { name: contactName, languageCode } = findRole(chat.chatId) ?? {};
  const names = { contactName, profileName, durationText, languageCode };
  const summary = await getVoiceChatSummary(transcriptText, names, store.get(configAtom));
  // The role may have learnt something else meanwhile, or be gone.
  const role = findRole(chat.chatId);
  if (!role || chat.session.aborted || !ownsChats()) return false;
  const standIn = i18n.t('进行过一次语音通话，通话时长 {{duration}}', {
    lng: toRoleRecallLng(languageCode),
    duration: durationText,
  });
  const adding = rememberFact(summary || standIn, role);
  onStored();
  const { synced, error } = await adding;
  if (error) logger.warning('[CallRecord] createChatMemory failed', error);
  return synced;
}
