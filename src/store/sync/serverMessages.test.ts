/*
 * Checks how messages from the server are turned into messages of the device, and how lists of
 * messages are merged when both sides hold the same id. Server messages come from `fromServer`,
 * device messages from `createUserTextMessage`, and `contentOf` parses the JSON string of a result
 * so that single fields can be compared. The quote test is a sequence: the message normalized
 * without its quoted message is the input of the later repair. It also sets contacts and the
 * cached profile, which are shared state and are not reset here.
 */
import { queryClient, queryKeys } from '@/core/query';
import { setContacts } from '@/core/state';
import { parseMessageContent, type LocalMessage } from '@/model';
import { mergeMessageLists, mergeNewMessages } from './mergeMessages';
import { normalizeServerMessages, repairBrokenMessages } from './serverMessages';
import type { FetchedBackendMessage } from './serverTypes';
import { createContact, createUserTextMessage } from './testing';

jest.mock('@/platform/toast', () => ({}));

/**
 * `changes` is spread last and replaces whole fields, so a test that passes `content` gets nothing
 * of the default text.
 */
const fromServer = (
  id: string,
  changes: Partial<FetchedBackendMessage> = {},
): FetchedBackendMessage => ({
  messageId: `server-${id}`,
  clientMessageId: id,
  clientMessageTs: 1,
  senderId: 'user',
  senderType: 'USER',
  content: { type: 'text', content: `words of ${id}` },
  ...changes,
});

const contentOf = (message: LocalMessage | undefined) =>
  parseMessageContent(message?.content ?? '');

it('converts recordings, even within a recalled message', () => {
  const voice = { type: 'voice_message', content: 'hi', remoteUrl: 'key', duration: 2 } as const;
  const recall = {
    type: 'recalled_message',
    originalType: 'user_voice',
    originalPayload: voice,
    recallState: 'seen',
    recalledAt: 1,
  } as const;
  // The expected form on the device: the text "hi" moves from `content` to `completion`, and `url`
  // is empty. `status` is left out because only the first check below requires it.
  const own = { type: 'user_voice', url: '', qiniuUrl: 'key', completion: 'hi', duration: 2 };
  const [recording, recalled, role] = normalizeServerMessages('chat', [
    fromServer('a', { content: voice }),
    fromServer('b', { content: recall }),
    fromServer('c', { content: voice, senderType: 'BOT' }),
  ]);
  expect(contentOf(recording)).toEqual({ ...own, status: 'completed' });
  expect(contentOf(recalled)).toMatchObject({ originalPayload: own });
  // Voice content of a role is not converted. Comparing the exact string also proves that no
  // fields were added to it.
  expect(role).toMatchObject({ role: 'assistant', content: JSON.stringify(voice) });
});

it('builds quotes, and completes them when the quoted message arrives later', () => {
  const quoting = fromServer('b', { quotedClientMessageId: 'a' });
  const a = createUserTextMessage('a', { role: 'assistant' });
  // The quoted message is from the assistant, so the quote must carry the contact's name "Mia",
  // not the user's name "Tom".
  setContacts(() => [{ ...createContact('chat'), name: 'Mia' }]);
  queryClient.setQueryData([queryKeys.profile], { id: 'tom-id', name: 'Tom' });
  const quote = {
    id: 'a',
    senderName: 'Mia',
    senderId: 'bot-chat',
    previewText: 'words of a',
  };

  const [known] = normalizeServerMessages('chat', [quoting], [a]);
  expect(contentOf(known).quotedMessage).toMatchObject(quote);

  const [broken] = normalizeServerMessages('chat', [quoting]);
  expect(contentOf(broken).quotedMessage).toMatchObject({ id: 'a', contentUnavailable: true });
  // The only candidate is "x", but the quote needs "a", so nothing is repaired and the result is
  // empty.
  expect(repairBrokenMessages('chat', [broken!], [createUserTextMessage('x')])).toEqual([]);
  const [repaired] = repairBrokenMessages('chat', [broken!, known!], [a]);
  expect(contentOf(repaired)).toMatchObject({ content: 'words of b', quotedMessage: quote });
  // `toMatchObject` ignores extra properties, so a leftover flag needs its own check. With the
  // flag, the quote would be repaired again each time.
  expect(contentOf(repaired).quotedMessage).not.toHaveProperty('contentUnavailable');
});

it('keeps fields and edits that only the device has', () => {
  const gift = {
    type: 'gift',
    productCode: 'car',
    giftAction: 'send',
    message: '',
    cabinetEntryId: '',
    orderId: 'o',
  } as const;
  const edited = createUserTextMessage('edited', {
    content: 'better',
    syncStatus: 'failed',
    version: 2,
  });
  // In the mapping of the device's copies, "synced" comes before the spread, so a copy with its
  // own status, such as "failed", keeps it.
  const [opened, unsent, arrived] = normalizeServerMessages(
    'chat',
    [
      fromServer('gift', { content: { ...gift, giftAction: 'open' } }),
      fromServer('edited'),
      fromServer('arrived'),
    ],
    [
      createUserTextMessage('gift', {
        content: JSON.stringify({ ...gift, name: 'Car', price: 9 }),
      }),
      edited,
      createUserTextMessage('arrived', { syncStatus: 'failed' }),
    ].map((message) => ({ syncStatus: 'synced', ...message })),
  );
  expect(contentOf(opened)).toEqual({ ...gift, giftAction: 'open', name: 'Car', price: 9 });
  expect(unsent).toMatchObject({ content: 'better', syncStatus: 'failed' });
  // A failed status alone does not make the copy newer: unlike "edited", this message has no
  // unsent edit, so its arrival on the server makes it synced.
  expect(arrived).toMatchObject({ syncStatus: 'synced', serverMessageId: 'server-arrived' });
});

it('merges the messages of the device and the server', () => {
  const server = [
    createUserTextMessage('a', { createdAt: 2, syncedAt: 50 }),
    createUserTextMessage('b', { createdAt: 2 }),
  ];
  // `strategy` is a rest parameter, so leaving it out passes no third argument and the default of
  // `mergeMessageLists` applies.
  const merge = (changes: Partial<LocalMessage>, ...strategy: ['client_wins'?]) =>
    mergeMessageLists(
      [
        createUserTextMessage('new', { createdAt: 1 }),
        createUserTextMessage('a', { createdAt: 2, ...changes }),
      ],
      server,
      ...strategy,
    ).map(({ id, content, syncStatus }) => [id, content, syncStatus].join(', '));
  const rest = ['new, words of new, pending', 'b, words of b, synced'];
  const withA = (a: string) => [rest[0], a, rest[1]];

  expect(merge({ syncStatus: 'pending' })).toEqual(withA('a, words of a, synced'));
  // With different content, the later `syncedAt` decides. The server's "a" has 50, so a tie at 50
  // goes to the server, and 51 keeps the device's "x".
  expect(merge({ content: 'x', syncedAt: 50 })).toEqual(withA('a, words of a, synced'));
  expect(merge({ content: 'x', syncedAt: 51 })).toEqual(withA('a, x, pending'));
  expect(merge({ content: 'x' }, 'client_wins')).toEqual(withA('a, x, pending'));
});

// Neither field decides alone: in the first case the synced message wins despite its lower
// version, in the second the higher version wins although it is pending. A full tie keeps the
// existing message.
it.each([
  [{ syncStatus: 'pending', version: 3 }, { syncStatus: 'synced', version: 1 }, 'incoming'],
  [{ syncStatus: 'synced', version: 1 }, { syncStatus: 'pending', version: 2 }, 'incoming'],
  [{ syncStatus: 'synced', version: 1 }, { syncStatus: 'synced', version: 1 }, 'existing'],
] as const)('compares %j and %j, and keeps the %s message', (existing, incoming, expected) => {
  const [message] = mergeNewMessages(
    [createUserTextMessage('a', { ...existing, content: 'existing' })],
    [createUserTextMessage('a', { ...incoming, content: 'incoming' })],
  );
  expect(message?.content).toBe(expected);
});
