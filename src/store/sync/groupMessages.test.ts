import { apiClient } from '@/core/api';
import { atomStore, groupsAtom } from '@/core/state';
import { parseMessageContent, type ChatGroup, type LocalMessage } from '@/model';
import { MessageRepository } from '../messages/MessageRepository';
import { normalizeServerMessages } from './serverMessages';
import type { FetchedBackendMessage } from './serverTypes';
import { SyncServiceImpl } from './SyncService';
import { createUserTextMessage, FakeChatServer, signInTestUser } from './testing';

jest.mock('@/platform/toast', () => ({}));
jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));

const createMessage = (
  id: string,
  action: object,
  changes: Partial<LocalMessage> = {},
): LocalMessage => createUserTextMessage(id, { content: JSON.stringify(action), ...changes });

const createRoleText = (id: string, groupSenderId: string): LocalMessage =>
  createMessage(
    id,
    { type: 'text', content: `words of ${id}`, groupSenderId, groupSenderAvatar: 'old.png' },
    { role: 'assistant' },
  );

const nudge = { type: 'tap', suffix: '', groupTargetId: 'leo', groupTargetName: 'Leo' };

const stored = [
  createMessage('nudge', nudge),
  createRoleText('a', 'mia'),
  createRoleText('b', 'gone'),
  createRoleText('c', 'leo'),
  createUserTextMessage('quoting', {
    content: '{"type":"text","content":"yes","quotedMessage":{"id":"a"}}',
  }),
];

it('syncs the messages of all group members with the server and other devices', async () => {
  const server = new FakeChatServer();
  Object.assign(apiClient, server.client);
  await signInTestUser({ chatIds: ['mia', 'leo'] });
  const members = [{ roleId: 'mia', name: 'Mimi', avatar: 'mia.png' }];
  atomStore.set(groupsAtom, [{ id: 'local', cid: 'room', members } as unknown as ChatGroup]);
  await MessageRepository.insertBatch('room', stored);

  const service = new SyncServiceImpl();
  await service.syncAllPending();
  expect(server.arrivedIds).toEqual([]);
  await service.syncPendingMessages('room');
  const arrived = Object.fromEntries(server.messages);
  expect(arrived).toMatchObject({
    a: { senderId: 'bot-mia', content: { type: 'text', content: 'words of a' } },
    c: { senderId: 'bot-leo' },
    nudge: { senderId: 'user', content: { type: 'tap', suffix: '', target: 'bot-leo' } },
    quoting: { quotedClientMessageId: 'a' },
  });
  expect(JSON.stringify(arrived)).not.toContain('group');
  // The message "b" cannot be uploaded, because its sender was deleted.
  expect(arrived).not.toHaveProperty('b');
  expect((await MessageRepository.getById('b'))?.syncStatus).toBe('pending');

  const read = (messages: FetchedBackendMessage[], copies?: LocalMessage[]) =>
    Object.fromEntries(
      normalizeServerMessages('room', messages, copies).map(({ id, content }) => [
        id,
        parseMessageContent(content),
      ]),
    );
  const page = Object.values(arrived).map((one) => ({ ...one, messageId: 'server' }));
  const onOtherDevice = read(page);
  expect(onOtherDevice.a).toMatchObject({
    groupSenderId: 'mia',
    groupSenderName: 'Mimi',
    groupSenderAvatar: 'mia.png',
  });
  expect(onOtherDevice.nudge).toMatchObject({ groupTargetId: 'leo', groupTargetName: 'leo' });
  expect(onOtherDevice.quoting?.quotedMessage).toMatchObject({ senderName: 'Mimi' });

  // Simulate an edit on another device. It must change only the text of the message.
  const edited = page.map((one) => ({ ...one, content: { ...one.content, content: 'better' } }));
  const copies = stored.map((one) => ({ ...one, syncStatus: 'synced' as const }));
  expect(read(edited as FetchedBackendMessage[], copies)).toMatchObject({
    a: { content: 'better', groupSenderAvatar: 'old.png' },
    nudge,
  });
});
