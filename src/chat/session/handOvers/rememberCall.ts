import { appendAndSyncContactMemory } from '@/ai';
import { logger } from '@/core/diagnostics';
import { queryClient, queryKeys } from '@/core/query';
import { changeRole, configAtom, getContacts, store } from '@/core/state';
import type { CallParams, MemoryItem, UserProfile } from '@/model';
import { getCachedOrContactMemoryList, getPreferredMemoryList } from '@/roles/memories';
import { setMemoryListByCid } from '@/roles/memorySync';
import { getVoiceChatSummary } from '../../summary';
import type { OpenChat } from '../OpenChat';

const findRole = (chatId: string) => getContacts().find(({ id }) => id === chatId);

/** Gives the role a memory of a call. Answers whether the server knows it. */
export async function rememberCall(
  chat: OpenChat,
  { callRecordAction: { durationText }, transcriptText = '' }: CallParams,
): Promise<boolean> {
  const profileName = queryClient.getQueryData<UserProfile>([queryKeys.profile])?.name;
  const names = { contactName: findRole(chat.chatId)?.name, profileName, durationText };
  const summary = await getVoiceChatSummary(transcriptText, names, store.get(configAtom));
  // The role may have learnt something else meanwhile, or be gone.
  const role = findRole(chat.chatId);
  if (!role || !chat.isSameSession()) return false;
  const persistMemoryList = (memoryList: MemoryItem[]) => {
    if (!chat.isSameSession()) return;
    if (role.cid) setMemoryListByCid(role.cid, memoryList);
    changeRole(role.id, { memoryList });
  };
  const { synced, error } = await appendAndSyncContactMemory({
    contact: role,
    content: summary || `进行过一次语音通话，通话时长 ${durationText}`,
    currentMemoryList: getCachedOrContactMemoryList(role.cid, getPreferredMemoryList(role)),
    persistMemoryList,
  });
  if (error) logger.warning('[CallRecord] createChatMemory failed', error);
  return synced;
}
