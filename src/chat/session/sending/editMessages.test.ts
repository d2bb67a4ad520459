import { deleteMessagesFromAllSources } from '@/ai';
import { atomStore, messageTranslationsAtom } from '@/core/state';
import { parseMessageContent } from '@/model';
import { MessageRepository } from '@/store';
import { OfflineQueue, SyncService } from '@/store/sync';
import { setDirectTranslation } from '../../translation/messageTranslations';
import { convertToAudio } from './convertToAudio';
import { deleteMessage, editMessage } from './editMessages';
import type { ChatController } from '../ChatController';
import { createChatScreenStateSetters } from '../chatHistoryActions';
import {
  createUserMessagesWithTimes,
  openTestChat,
  PagedFakeChatServer,
  signInWithTestChat,
} from '../testing';
import { storeMessages } from './storeMessages';

jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));

let server: PagedFakeChatServer;
let chat: ChatController;

beforeEach(async () => {
  server = new PagedFakeChatServer();
  await signInWithTestChat();
  server.addMessages([1]);
  chat = openTestChat();
  chat.setMessages(createUserMessagesWithTimes([1]));
  await storeMessages(chat, createUserMessagesWithTimes([1]));
});

const edited = { type: 'text', content: 'better words' } as const;

it('removes the translation of the old text', async () => {
  setDirectTranslation('m1', 'translated');
  await editMessage(chat, 'm1', edited);
  expect(atomStore.get(messageTranslationsAtom)).toEqual({});
});

it("keeps the sender of a group message on the device, and out of the server's copy", async () => {
  const sender = { groupSenderId: 'r', groupSenderName: 'Mia', groupSenderAvatar: 'a.png' };
  const content = JSON.stringify({ type: 'text', content: 'words', ...sender });
  chat.setMessages(createUserMessagesWithTimes([1], { content }));
  await MessageRepository.updateContent('m1', content, true);
  await editMessage(chat, 'm1', edited);
  const read = async () => parseMessageContent((await MessageRepository.getById('m1'))!.content);
  expect(await read()).toEqual({ ...edited, ...sender });
  expect(server.messages.get('m1')?.content).toEqual(edited);
  await convertToAudio(chat, 'm1', { content: edited.content });
  expect(await read()).toEqual({ ...edited, ...sender, type: 'voice_message' });
});

it("stores a recording's local path on the device only, without undoing a recall", async () => {
  const voice = { type: 'user_voice', url: '', qiniuUrl: 'a.aac', duration: 3 } as const;
  const show = async (action: object) => {
    chat.setMessages(createUserMessagesWithTimes([1], { content: JSON.stringify(action) }));
    await MessageRepository.updateContent('m1', JSON.stringify(action), true);
    await editMessage(chat, 'm1', { ...voice, url: 'file:///a.aac', status: 'recognizing' });
    const copies = [chat.getView().messages[0], await MessageRepository.getById('m1')];
    expect(copies).toMatchObject([{ syncStatus: 'synced' }, { syncStatus: 'synced' }]);
    return copies.map((copy) => parseMessageContent(copy!.content));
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
])('uploads an edit %s', async (_, fault, status) => {
  server.getFault = ({ path }) => (path.endsWith('/edit') ? fault : null);
  const edit = editMessage(chat, 'm1', edited);
  expect(chat.getView().messages[0]?.content).toBe(JSON.stringify(edited));
  await edit;
  expect((await MessageRepository.getById('m1'))?.syncStatus).toBe(status);
  expect(chat.getView().messages[0]?.syncStatus).toBe(status);

  server.getFault = () => null;
  SyncService.start();
  await SyncService.syncAllPending();
  await new Promise((resolve) => setTimeout(resolve, 30));
  SyncService.stop();
  expect(server.messages.get('m1')?.content).toEqual(edited);
});

it('deletes messages, including one that is not stored yet', async () => {
  const write = jest.spyOn(MessageRepository, 'inTransaction').mockRejectedValue(new Error('full'));
  const [unstored] = createUserMessagesWithTimes([2], { syncStatus: 'pending' });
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

describe('the quote in the composer', () => {
  beforeEach(() => {
    const quote = { id: 'm1', role: 'user', type: 'text', senderName: '', senderId: '' } as const;
    atomStore.set(chat.quote, { ...quote, previewText: 'hi' });
  });

  it('is removed if the user deletes the message, but not if the list no longer shows it', () => {
    chat.setMessages(createUserMessagesWithTimes([2]));
    expect(atomStore.get(chat.quote)?.id).toBe('m1');
    deleteMessage(chat, 'm1');
    expect(atomStore.get(chat.quote)).toBeNull();
  });

  it('is removed if the role replaces the message with a new reply', () => {
    const { setMessages } = createChatScreenStateSetters(chat);
    deleteMessagesFromAllSources(['m1'], 'chat', setMessages, chat.getView().messages);
    expect(atomStore.get(chat.quote)).toBeNull();
  });
});

it('deletes a message on the server that was still being uploaded', async () => {
  const [travelling] = createUserMessagesWithTimes([2], { syncStatus: 'pending' });
  chat.setMessages(createUserMessagesWithTimes([1]).concat(travelling!));
  await storeMessages(chat, [travelling!]);
  server.getFault = ({ path }) => {
    if (path.endsWith('/batch-import')) deleteMessage(chat, 'm2');
    return null;
  };
  await SyncService.syncMessage('chat', travelling!);
  await new Promise((resolve) => setTimeout(resolve, 30));
  expect(server.requests.map(({ method }) => method)).toEqual(['POST', 'DELETE']);
  expect(server.arrivedIds).toEqual(['m1']);
});
