import { messageIdsWithRunningUpload, MessageType } from '@/ai';
import { apiClient } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { appEvents, EVENTS } from '@/core/events';
import { setContacts, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { parseMessageContent, type LocalMessage } from '@/model';
import { createId } from '@/platform/ids';
import { deleteChat } from '@/session/chats/deleteChat';
import { MessageRepository } from '@/store';
import { closeDatabase, getDatabase, markDatabaseInitialized } from '@/store/db/connection';
import { migrateSchema } from '@/store/db/migrateSchema';
import { createTestDatabase } from '@/store/db/testing';
import {
  batchImportMessages,
  OfflineQueue,
  SyncService,
  writeMessagesToDatabase,
} from '@/store/sync';
import { storeUnsentMessagesInDatabase } from '@/store/sync/storeUnsentMessagesInDatabase';
import { updateRecognitionMessage } from '../media/updateRecognitionMessage';
import { ChatController } from '../ChatController';
import { loadChat } from '../reading/loadChat';
import { loadMore } from '../reading/loadMore';
import { deleteMessage, editMessage } from '../sending/editMessages';
import { recallMessage } from '../sending/recallMessage';
import { sendMessageWithoutChecks, sendMessage } from '../sending/sendMessage';
import { moderateTexts } from '../sending/textModeration';
import { syncMultipleMessages } from '../sending/syncMultipleMessages';
import { sendUnsentTexts } from '../sending/unsentTexts';

export { getServerTime } from '@/core/api/serverTime';
export { setNetworkConnected } from './platform';

/*
 * The actions of one test device. Each device loads its own copies of all modules, so devices share
 * no state.
 */

const CHAT_ID = 'chat';

let chat: ChatController | undefined;

/**
 * Signs in on this simulated device, and adds the account's first role to the contacts. The test
 * calls this function on each of its two devices, so that both have a chat with the same role.
 */
export async function signIn(url: string, email: string, readCode: () => string): Promise<void> {
  apiClient.setEnv(url);
  apiClient.clearToken();
  await apiClient.post('/v1/auth/loginOrSignup/email/get', { email });
  const { profile } = await apiClient.post<{ profile: { uid: string } }>(
    '/v1/auth/loginOrSignup/email/verify',
    { email, code: readCode() },
  );
  SyncStorage.setItem(STORAGE_KEYS.USER_ID, profile.uid);
  SyncStorage.setItem(STORAGE_KEYS.DB_MIGRATED, 'true');
  OfflineQueue.saveQueue([]);
  const [role] = (await batchImportMessages()).results;
  setContacts(() => [{ id: CHAT_ID, name: 'Mia', serverId: role!.botId, cid: role!.cid }]);
  await createTestDatabase();
  SyncService.start();
}

export function signOut(): void {
  close();
  SyncService.stop();
}

export async function open(): Promise<void> {
  close();
  chat = new ChatController(CHAT_ID);
  chat.open();
  await loadChat(chat);
}

export function close(): void {
  chat?.close();
  chat = undefined;
}

let isLate = false;

/** Simulates a reload of the app. The database opens after the given delay, in milliseconds. */
export async function reload(databaseDelayMs: number): Promise<void> {
  close();
  if (isLate) return;
  isLate = true;
  await closeDatabase();
  await new Promise((resolve) => setTimeout(resolve, databaseDelayMs));
  await migrateSchema(await getDatabase());
  await storeUnsentMessagesInDatabase();
  markDatabaseInitialized();
  isLate = false;
  appEvents.emit(EVENTS.KV_MIGRATION_COMPLETED);
  if (chat) await loadChat(chat);
}

export const isChatOpen = (): boolean => chat !== undefined;

export const loadOlderMessages = async (): Promise<void> => chat && loadMore(chat, { retry: true });

export const hasMore = (): boolean => chat?.getView().hasMore === true;

export const getMessages = (): LocalMessage[] => chat?.getView().messages ?? [];

/** Returns the id of the new message. */
export function sendText(words: string): string {
  const message = sendMessage(chat!, { content: words, type: MessageType.Text })!;
  void moderateTexts(chat!);
  return message.id;
}

/** Stores several messages as the role's reply. Returns their ids. */
export function simulateRoleReply(texts: string[]): string[] {
  const start = Math.max(getServerTime(), (getMessages().at(-1)?.createdAt ?? 0) + 1);
  const messages = texts.map((content, i): LocalMessage => ({
    id: createId(),
    role: 'assistant',
    content: JSON.stringify({ type: 'text', content }),
    createdAt: start + i,
    syncStatus: 'pending',
  }));
  const open = chat!;
  void (async () => {
    await writeMessagesToDatabase(CHAT_ID, { added: messages }).catch(() => undefined);
    void syncMultipleMessages(open, messages);
  })();
  open.setMessages((shown) => [...shown, ...messages]);
  return messages.map(({ id }) => id);
}

export const editMessageText = (id: string, content: string): Promise<void> =>
  editMessage(chat!, id, { type: 'text', content });

export const remove = (id: string): void => deleteMessage(chat!, id);

/** Whether the message is a text. The user cannot edit other messages, such as images. */
export const isTextMessage = ({ content }: LocalMessage): boolean =>
  parseMessageContent(content).type === 'text';

/** Recalls a message. Resolves to false if the server has not confirmed the recall. */
export const tryToRecallMessage = async (id: string): Promise<boolean> =>
  (await recallMessage(chat!, id)) !== null;

/**
 * Sends an image, and simulates the steps that follow: its upload, and the job that describes it
 * with the text `completion`.
 */
export function sendImageWithDescription(completion: string): string {
  const open = chat!;
  const content = JSON.stringify({ type: 'user_image', status: 'uploading' });
  const { message, stored } = sendMessageWithoutChecks(open, content, { type: MessageType.Image });
  messageIdsWithRunningUpload.add(message.id);
  void (async () => {
    await stored;
    await updateRecognitionMessage(open, message.id, { qiniuUrl: `${message.id}.jpg` });
    await updateRecognitionMessage(open, message.id, { imageId: 'job', status: 'recognizing' });
    await updateRecognitionMessage(open, message.id, { status: 'completed', completion });
    messageIdsWithRunningUpload.delete(message.id);
  })();
  return message.id;
}

export const clear = (): Promise<void> => deleteChat(CHAT_ID);

/** Uploads all unsent messages. Resolves to whether any unsent messages are left. */
export async function uploadMessagesAndCheckForUnsent(): Promise<boolean> {
  await sendUnsentTexts();
  await SyncService.syncAllPending();
  const messages = await MessageRepository.getAllMessages(CHAT_ID);
  const isLeft = messages.some(({ syncStatus }) => syncStatus !== 'synced');
  return isLeft || OfflineQueue.getQueue().length > 0;
}

export const getMessageText = ({ content }: LocalMessage): string => {
  const action = parseMessageContent(content);
  if (action.type === 'recalled_message') return '(taken back)';
  if (action.type === 'user_image') return action.completion ?? '';
  return action.type === 'text' ? (action.content ?? '') : content;
};

/** Returns the messages in this device's database, without a request to the server. */
export const readMessagesOnDevice = (): Promise<LocalMessage[]> =>
  MessageRepository.getMessages(CHAT_ID, { limit: 10_000 });
