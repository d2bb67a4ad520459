import { appendAndSyncContactMemory } from '@/ai';
import { logger } from '@/core/diagnostics';
import { callParamsAtom, changeRole, configAtom, getContacts, store } from '@/core/state';
import type { CallParams, MemoryItem } from '@/model';
import { getCachedOrContactMemoryList, getPreferredMemoryList } from '@/roles/memories';
import { setMemoryListByCid } from '@/roles/memorySync';
import { getVoiceChatSummary } from '../../summary';
import { editMessage } from '../sending/editMessages';
import { addMessage } from '../sending/sendMessage';
import type { Receiver } from './types';

/** Shows a call that has ended. The role remembers one that was answered. */
export async function takeCall(receiver: Receiver): Promise<void> {
  const { chat, contact } = receiver;
  const params = store.get(callParamsAtom);
  if (params?.contactId !== chat.chatId) return;
  store.set(callParamsAtom, null);
  const { callRecordAction: call } = params;
  const { message, stored } = addMessage(chat, { content: JSON.stringify(call), contact });
  if (call.status !== 'connected') return;
  const [isStored, isRemembered] = await Promise.all([stored, remember(receiver, params)]);
  if (isStored && isRemembered) {
    await editMessage(chat.latest, message.id, { ...call, memorySynced: true });
  }
}

/** Answers whether the server knows the memory. */
async function remember(
  { chat, contact, profile }: Receiver,
  { callRecordAction: { durationText }, transcriptText = '' }: CallParams,
): Promise<boolean> {
  const names = { contactName: contact?.name, profileName: profile.name, durationText };
  const summary = await getVoiceChatSummary(transcriptText, names, store.get(configAtom));
  // The role may have learnt something else meanwhile, or be gone.
  const role = getContacts().find(({ id }) => id === chat.chatId);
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
