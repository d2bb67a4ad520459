import { parseMessageContent } from '@/model';
import { MessageRepository } from '@/store';
import { SyncService } from '@/store/sync';
import { loadChat } from '../reading/loadChat';
import { openTestChat, PagedFakeChatServer, signInWithTestChat } from '../testing';
import { convertToAudio } from './convertToAudio';

jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));

const text = { type: 'text', content: 'Good night' } as const;
const sound = { content: text.content, url: 'file:///a.mp3', remoteUrl: 'a.mp3', duration: 2 };

it('keeps a voice message after restarts, before its audio exists and before it is uploaded', async () => {
  const server = new PagedFakeChatServer();
  await signInWithTestChat();
  server.addMessages([1], { senderType: 'BOT', content: text });
  const reopen = async () => {
    const chat = openTestChat();
    await loadChat(chat);
    return { chat, action: parseMessageContent(chat.getView().messages[0]!.content) };
  };
  let { chat, action } = await reopen();
  expect(action).toEqual(text);

  await convertToAudio(chat, 'm1', { content: text.content });
  expect(server.countRequests('edit')).toBe(0);
  ({ chat, action } = await reopen());
  expect(action).toEqual({ type: 'voice_message', content: text.content });

  server.getFault = ({ path }) => (path.endsWith('/edit') ? 'down' : null);
  await convertToAudio(chat, 'm1', sound);
  ({ chat, action } = await reopen());
  expect(action).toEqual({ type: 'voice_message', ...sound });

  server.getFault = () => null;
  await SyncService.syncPendingMessages('chat');
  const { url: _, ...sent } = sound;
  expect(server.messages.get('m1')?.content).toEqual({ type: 'voice_message', ...sent });
  expect(await MessageRepository.getPendingCount()).toBe(0);

  // The next call changes only the local path of the audio, so it must send nothing to the server.
  server.requests.length = 0;
  await convertToAudio(chat, 'm1', { ...sound, url: 'file:///b.mp3' });
  expect(server.requests).toEqual([]);
  expect((await reopen()).action).toMatchObject({ url: 'file:///b.mp3' });
});

it('keeps the new voice message when an older page arrives', async () => {
  const server = new PagedFakeChatServer();
  await signInWithTestChat();
  server.addMessages([1], { senderType: 'BOT', content: text });
  const chat = openTestChat();
  await loadChat(chat);
  for (let duration = 20; duration < 70; duration += 10) {
    const reading = loadChat(chat);
    for (let i = 0; i < duration; i += 1) await Promise.resolve();
    await Promise.all([reading, convertToAudio(chat, 'm1', { ...sound, duration })]);
    expect(parseMessageContent(chat.getView().messages[0]!.content)).toMatchObject({ duration });
  }
});
