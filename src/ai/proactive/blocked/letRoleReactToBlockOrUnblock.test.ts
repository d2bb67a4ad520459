import {
  abortAllRunningTasksOfChat,
  abortAllRunningTasksOfSession,
  appEvents,
  EVENTS,
} from '@/core/events';
import {
  atomStore,
  getContacts,
  momentsAtom,
  setContacts,
  unreadAtom,
  updateRole,
} from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import { toast } from '@/platform/toast';
import { updateContactToServer } from '@/roles/contacts';
import { MessageRepository } from '@/store';
import { getDatabase } from '@/store/db/connection';
import { createTestDatabase } from '@/store/db/testing';
import { storeQueuedChangesInDatabase } from '@/store/sync/writeMessagesToDatabase';
import { getAiJson } from '../../jobs/completionJob';
import { BlockedMessageType, type BlockedRoleWithMessageCount } from './blockedFlow';
import {
  letRoleReactToBlockOrUnblock,
  type ReactionToBlockOptions,
} from './letRoleReactToBlockOrUnblock';

jest.mock('../../jobs/completionJob', () => ({ getAiJson: jest.fn() }));
jest.mock('../../pipeline/stickers/replyStickers', () => ({
  addStickerImages: async (actions: unknown) => actions,
}));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));
jest.mock('@/roles/contacts', () => ({
  ...jest.requireActual('@/roles/contacts'),
  updateContactToServer: jest.fn(),
}));

const { AWARE, UNBLOCKED, REACTIVE_UNBLOCK } = BlockedMessageType;
const askModel = jest.mocked(getAiJson);
const tellServer = jest.mocked(updateContactToServer);

const writeOptions: ReactionToBlockOptions = {
  profile: { id: 'user', name: 'Lin', status: '' },
  systemPromptExtra: 'Be brief',
  refetchAssets: jest.fn(),
};

const getRole = () => getContacts().find(({ id }) => id === 'role')!;
const getStored = () => MessageRepository.getAllMessages('role');
const write = (type = AWARE, changes: Partial<BlockedRoleWithMessageCount> = {}) =>
  letRoleReactToBlockOrUnblock({ ...getRole(), ...changes }, type, writeOptions);
const reply = (...actions: object[]) => askModel.mockResolvedValueOnce(JSON.stringify(actions));
const text = (content: string) => ({ type: 'text', content });

const past: LocalMessage = {
  id: 'past',
  role: 'user',
  content: 'Leave me alone',
  // A time in the future, as if the message came from a phone whose clock is ahead.
  createdAt: Date.now() + 60_000,
};
const announced: { ids: string[]; areStored: Promise<boolean> }[] = [];

appEvents.on(EVENTS.BLOCKED_MESSAGE_NEW, ({ newMessages }) => {
  const ids = newMessages.map(({ id }) => id);
  const areStored = MessageRepository.getByIds(ids).then((found) => found.length === ids.length);
  announced.push({ ids, areStored });
});

beforeEach(async () => {
  jest.clearAllMocks();
  askModel.mockReset();
  tellServer.mockResolvedValue({ success: true } as never);
  announced.length = 0;
  const role: Contact = { id: 'role', name: 'Mio', blockedByUser: true, lastMessage: 'Hm' };
  setContacts(() => [role]);
  atomStore.set(unreadAtom, []);
  atomStore.set(momentsAtom, []);
  await createTestDatabase();
  await MessageRepository.insert('role', past);
});

test.each([
  ['the first message of a flow', AWARE, {}, '剛剛發現被封鎖'],
  ['a message in the middle', AWARE, { blockAttempts: 3, blockMaxAttempts: 150 }, '特殊情境'],
  ['a message near the end', AWARE, { blockAttempts: 197, blockMaxAttempts: 199 }, '最後的掙扎'],
  ['after the user has unblocked the role', UNBLOCKED, {}, '移出了黑名单'],
  ['after the role has unblocked the user', REACTIVE_UNBLOCK, {}, '你解除了对对方的拉黑'],
])('the request describes the situation: %s', async (_, type, changes, words) => {
  // The status "local" means that a text has not passed moderation yet. The model must not see such
  // a text.
  await MessageRepository.insert('role', { ...past, id: 'unchecked', syncStatus: 'local' });
  reply();
  await write(type, changes);
  const [messages, , jobType, options] = askModel.mock.lastCall!;
  expect(messages.map(({ role }) => role)).toEqual(['system', 'system', 'user', 'system', 'user']);
  expect(messages[1]!.content).toBe('Be brief');
  expect(messages[2]!.content).toBe('Leave me alone');
  expect(messages[3]!.content).toContain(words);
  expect(messages[3]!.content.match(/目前階段/g) ?? []).toHaveLength(
    words === '剛剛發現被封鎖' || words === '最後的掙扎' ? 1 : 0,
  );
  expect([jobType, options]).toEqual(['background', undefined]);
});

it('stores a message and updates the chat list before the event for open chats', async () => {
  updateRole('role', { voice: { frequency: 'always' } });
  // Simulate a model that uses the field `text_content` instead of `content`, and also sends an
  // empty text message.
  const named = { type: 'text', text_content: 'Why?' };
  reply(
    named,
    text(' '),
    { type: 'transfer', amount: 8.88 },
    { type: 'tap', suffix: 'on the nose' },
  );
  await write();
  const [, ...messages] = await getStored();
  expect(messages.map(({ content }) => JSON.parse(content))).toMatchObject([
    { type: 'voice_message', content: 'Why?', messageId: messages[0]!.id },
    { type: 'transfer', amount: 888, status: 'pending', receiverRoleId: 'user' },
    { type: 'tap', suffix: 'on the nose' },
  ]);
  expect(messages).toMatchObject([{ syncStatus: 'pending', blockedWhenSent: true }, {}, {}]);
  expect(atomStore.get(unreadAtom)).toMatchObject([{ contactId: 'role', count: 3 }]);
  expect(getRole().pendingTransferMessages).toMatchObject([{ id: messages[1]!.id }]);
  expect(getRole().lastMessage).not.toBe('Hm');
  expect(announced.map(({ ids }) => ids)).toEqual([messages.map(({ id }) => id)]);
  expect(await announced[0]!.areStored).toBe(true);
});

it('keeps a message that the database cannot store yet', async () => {
  reply(text('Why?'));
  const writing = jest
    .spyOn(await getDatabase(), 'transaction')
    .mockRejectedValue(new Error('busy'));
  await write();
  writing.mockRestore();
  expect(announced).toHaveLength(1);
  expect(getRole().lastMessage).toBe('Why?');
  await storeQueuedChangesInDatabase();
  expect(await getStored()).toHaveLength(2);
});

it('does not change the chat list if the role only changes its status', async () => {
  reply({ type: 'change_status', status_content: 'Waiting', leave: false });
  await write();
  expect(getRole()).toMatchObject({ status: 'Waiting', isBusy: false });
  expect(await getStored()).toHaveLength(1);
  expect(getRole().lastMessage).toBe('Hm');
  expect(atomStore.get(unreadAtom)).toEqual([]);
  expect(announced).toEqual([]);
});

test.each([true, false])('a ban blocks the user without a message (saved: %s)', async (success) => {
  tellServer.mockResolvedValue({ success } as never);
  reply(text('Enough.'), { type: 'ban' });
  await write();
  await new Promise((resolve) => setTimeout(resolve));
  expect(await getStored()).toHaveLength(1);
  expect(tellServer).toHaveBeenCalledWith(
    expect.objectContaining({ updateInfo: { id: 'role', blocked: true } }),
  );
  expect(!!getRole().blocked).toBe(success);
  expect(toast.error).toHaveBeenCalledTimes(success ? 0 : 1);
});

it('has an unreadable reply repaired once, and then gives up silently', async () => {
  askModel.mockResolvedValueOnce('[{"type":"text"').mockResolvedValueOnce('[{"type":"text"');
  await write();
  expect(askModel.mock.calls.map(([, , type]) => type)).toEqual(['background', 'json_fix_free']);
  expect(await getStored()).toHaveLength(1);
});

test.each<[string, () => void]>([
  ['the session ends', () => abortAllRunningTasksOfSession()],
  ['the role is deleted', () => setContacts(() => [])],
  ['the chat is cleared', () => abortAllRunningTasksOfChat('role')],
])('drops a reply if %s during the request', async (_, happen) => {
  askModel.mockImplementationOnce(async () => {
    happen();
    return JSON.stringify([text('Hello?')]);
  });
  await write();
  expect(await getStored()).toHaveLength(1);
  expect(announced).toEqual([]);
});

it('sends no request if the role is unblocked', async () => {
  const snapshot = getRole();
  updateRole('role', { blockedByUser: false });
  await letRoleReactToBlockOrUnblock(snapshot, AWARE, writeOptions);
  expect(askModel).not.toHaveBeenCalled();
});
