import { messageTranslationsAtom, store } from '@/core/state';
import { readContent } from '@/model';
import { MessageRepository } from '@/store';
import { OfflineQueue, SyncService } from '@/store/sync';
import { setDirectTranslation } from '../../translation/messageTranslations';
import { convertToAudio } from './convertToAudio';
import { deleteMessage, editMessage } from './editMessages';
import type { OpenChat } from '../OpenChat';
import { ChatServer, openChat, startChatAccount, textsAt } from '../testing';
import { storeMessages } from './storeMessages';

jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));

let server: ChatServer;
let chat: OpenChat;

beforeEach(async () => {
  server = new ChatServer();
  await startChatAccount();
  server.hold([1]);
  chat = openChat();
  chat.setMessages(textsAt([1]));
  await storeMessages(chat, textsAt([1]));
});

const edited = { type: 'text', content: 'better words' };

it('forgets the translation of the old words', async () => {
  setDirectTranslation('m1', 'translated');
  await editMessage(chat, 'm1', edited);
  expect(store.get(messageTranslationsAtom)).toEqual({});
});

it("keeps who said it in a group, and makes it no part of the server's words", async () => {
  const sender = { groupSenderId: 'r', groupSenderName: 'Mia', groupSenderAvatar: 'a.png' };
  const content = JSON.stringify({ type: 'text', content: 'words', ...sender });
  chat.setMessages(textsAt([1], { content }));
  await editMessage(chat, 'm1', edited);
  const read = async () => readContent((await MessageRepository.getById('m1'))!.content);
  expect(await read()).toEqual({ ...edited, ...sender });
  expect(server.messages.get('m1')?.content).toEqual(edited);
  await convertToAudio(chat, 'm1', { content: edited.content });
  expect(await read()).toEqual({ ...edited, ...sender, type: 'voice_message' });
});

it('keeps the place of a recording to itself, and undoes no recall with it', async () => {
  const voice = { type: 'user_voice', url: '', qiniuUrl: 'a.aac', duration: 3 };
  const show = async (action: object) => {
    chat.setMessages(textsAt([1], { content: JSON.stringify(action) }));
    await MessageRepository.updateContent('m1', JSON.stringify(action), true);
    await editMessage(chat, 'm1', { ...voice, url: 'file:///a.aac', status: 'recognizing' });
    const copies = [chat.getView().messages[0], await MessageRepository.getById('m1')];
    expect(copies).toMatchObject([{ syncStatus: 'synced' }, { syncStatus: 'synced' }]);
    return copies.map((copy) => readContent(copy!.content));
  };
  const fetched = { ...voice, status: 'completed', url: 'file:///a.aac' };
  expect(await show({ ...voice, status: 'completed' })).toEqual([fetched, fetched]);
  const recall = { type: 'recalled_message', originalPayload: voice };
  expect(await show(recall)).toEqual([recall, recall]);
  expect(server.requests).toEqual([]);
});

it.each([
  ['at once', null, 'synced'],
  ['after an outage', 'down' as const, 'pending'],
  ['after a refusal', 403, 'failed'],
])('brings an edit to the server %s', async (_, fault, status) => {
  server.fault = ({ path }) => (path.endsWith('/edit') ? fault : null);
  const edit = editMessage(chat, 'm1', edited);
  expect(chat.getView().messages[0]?.content).toBe(JSON.stringify(edited));
  await edit;
  expect((await MessageRepository.getById('m1'))?.syncStatus).toBe(status);
  expect(chat.getView().messages[0]?.syncStatus).toBe(status);

  server.fault = () => null;
  SyncService.start();
  await SyncService.syncAllPending();
  await new Promise((resolve) => setTimeout(resolve, 30));
  SyncService.stop();
  expect(server.messages.get('m1')?.content).toEqual(edited);
});

it('deletes a message for good, also one that is not stored yet', async () => {
  const write = jest.spyOn(MessageRepository, 'inTransaction').mockRejectedValue(new Error('full'));
  const [unstored] = textsAt([2], { syncStatus: 'pending' });
  chat.change({ messages: [...chat.getView().messages, unstored!], unreadMessageIds: ['m2'] });
  await storeMessages(chat, [unstored!]);
  write.mockRestore();
  expect(OfflineQueue.getQueue()).toHaveLength(1);

  deleteMessage(chat, 'm1');
  deleteMessage(chat, 'm2');
  expect(chat.getView()).toMatchObject({ messages: [], unreadMessageIds: [] });
  await SyncService.syncAllPending();
  expect(await MessageRepository.getAllMessages('chat')).toEqual([]);
  expect(server.arrivedIds).toEqual([]);
});

it('deletes a message that reaches the server only after its deletion', async () => {
  const [travelling] = textsAt([2], { syncStatus: 'pending' });
  chat.setMessages(textsAt([1]).concat(travelling!));
  await storeMessages(chat, [travelling!]);
  server.fault = ({ path }) => {
    if (path.endsWith('/batch-import')) deleteMessage(chat, 'm2');
    return null;
  };
  await SyncService.syncMessage('chat', travelling!);
  await new Promise((resolve) => setTimeout(resolve, 30));
  expect(server.requests.map(({ method }) => method)).toEqual(['POST', 'DELETE']);
  expect(server.arrivedIds).toEqual(['m1']);
});
