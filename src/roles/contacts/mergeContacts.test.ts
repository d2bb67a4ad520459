import { atomStore } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import { memoryListMapAtom } from '../memories/memoryListCache';
import { convertContactToClient } from './convertBotToContact';
import { mergeContactsWithRemotePriority, mergeContactWithRemotePriority } from './mergeContacts';
import { mergeBotDetail } from './sourceBot';

const role = (id: string, fields: Partial<Contact> = {}): Contact => ({ id, name: id, ...fields });
const assistant = role(OFFICIAL_ASSISTANT_ID);

beforeEach(() => atomStore.set(memoryListMapAtom, {}));

it.each([
  [true, ['B', 'A', assistant.id, 'C']],
  [false, ['B', 'A', assistant.id]],
])('sorts the merged roles (keepOrphanLocal: %s)', (keepOrphanLocal, ids) => {
  const local = [role('A'), role('C'), role('D'), assistant];
  const remote = [role('B'), role('D', { deleted: true }), role('A')];
  const merged = mergeContactsWithRemotePriority(local, remote, { keepOrphanLocal });
  expect(merged.map(({ id }) => id)).toEqual(ids);
});

it("prefers the server's fields, and keeps those that only the device has", () => {
  const local = role('A', {
    cid: 'c',
    pinned: true,
    lastMessage: 'hi',
    background: 'file',
    autoSummary: { enabled: true, interval: 30, prompt: 'p', summary: 's', lastSummarizedAt: 5 },
  });
  const autoSummary = {
    enabled: false,
    interval: 60,
    lastSummaryIndex: 0,
    prompt: '',
    summary: '',
  };
  const remote = role('A', { name: 'new', blocked: true, autoSummary });
  expect(mergeContactWithRemotePriority(local, remote)).toEqual({
    ...local,
    name: 'new',
    blocked: true,
    autoSummary: { ...autoSummary, prompt: 'p', summary: 's', lastSummarizedAt: 5 },
  });
});

it.each([
  ['pinned on another device', 7, { pinned: true, pinnedAt: 7 }],
  ['unpinned on another device', null, { pinned: false, pinnedAt: undefined }],
  ['pinned as before if the server sends no pins', undefined, { pinned: true, pinnedAt: 5 }],
])('shows a chat as %s', (_, pinnedAt, shown) => {
  const remote = convertContactToClient({ id: 'A', pinnedAt });
  const local = role('A', { pinned: true, pinnedAt: 5 });
  expect(mergeContactWithRemotePriority(local, remote)).toMatchObject(shown);
});

it('keeps a pin that the server has refused until the server reports the same', () => {
  const read = (pinnedAt: number | null) => convertContactToClient({ id: 'A', pinnedAt });
  const pinnedLocally = role('A', { pinned: true, pinnedAt: 5, hasOwnPin: true });
  expect(mergeContactWithRemotePriority(pinnedLocally, read(null))).toMatchObject({ pinned: true });
  const agreed = mergeContactWithRemotePriority(pinnedLocally, read(7));
  expect(mergeContactWithRemotePriority(agreed, read(null))).toMatchObject({ pinned: false });
});

describe('a copy of a public role', () => {
  const createListedContact = (nickname: string, settingVersion: string) =>
    convertContactToClient({ id: 'A', templateId: 'source', nickname, settingVersion });
  const source: Partial<Contact> = { name: 'Countess Ada', aiPersona: 'Counts', settingVersion: 7 };
  const updatedCopy = mergeBotDetail(createListedContact('Ada', '1'), source, 'settings');

  it('keeps the fields that it has taken from the public role', () => {
    const restoredAfterRestart = mergeContactWithRemotePriority(
      updatedCopy,
      createListedContact('Ada', '1'),
    );
    expect(restoredAfterRestart).toBe(updatedCopy);
    // If `settingVersion` has changed on the device during the request, `getAllRemoteContacts`
    // omits it from the server's record. The copy must stay unchanged in this case, too.
    const { settingVersion, ...outdated } = createListedContact('Ada', '1');
    expect(mergeContactWithRemotePriority(updatedCopy, outdated as Contact)).toBe(updatedCopy);
  });

  const { ownVersion, ...storedBefore } = updatedCopy;
  it.each([
    ['was edited on another device', updatedCopy],
    ['an earlier version of the app has stored', storedBefore],
  ])("takes the server's fields if it %s", (_, copy) => {
    const edited = mergeContactWithRemotePriority(copy, createListedContact('My Ada', '2'));
    expect(edited).toMatchObject({ name: 'My Ada', settingVersion: '2' });
    expect(mergeContactWithRemotePriority(edited, createListedContact('My Ada', '2'))).toBe(edited);
  });
});

it.each([
  ['v', 'Velvet'],
  ['another', undefined],
])('with the voice %s from the server, the voice name is %s', (voiceId, voiceName) => {
  const local = role('A', { voice: { voiceId: 'v', frequency: 'never', voiceName: 'Velvet' } });
  const remote = role('A', { voice: { voiceId, frequency: 'always', voiceName: undefined } });
  expect(mergeContactWithRemotePriority(local, remote).voice).toEqual({
    voiceId,
    frequency: 'always',
    voiceName,
  });
});

it('returns the same object if nothing has changed, even after a restart', () => {
  const remote = convertContactToClient({
    id: 'bot',
    nickname: 'Noa',
    pinnedAt: null,
    voiceId: 'f003',
    enableSummary: true,
  });
  const stored = JSON.parse(JSON.stringify(remote)) as Contact;
  expect(mergeContactWithRemotePriority(stored, remote)).toBe(stored);
});

describe('memories', () => {
  const pinnedLocally = { memories: 'older\nnewer', memoryList: [{ content: 'newest' }] };
  const merge = (fields: Partial<Contact>) =>
    mergeContactWithRemotePriority(role('A', fields), role('A'));

  it('keeps the text and the list', () => {
    const { memories, memoryList } = merge(pinnedLocally);
    expect(memories).toBe(pinnedLocally.memories);
    expect(memoryList?.map(({ content }) => content)).toEqual(['newest', 'newer', 'older']);
  });

  it('prefers the cache, even if it is empty', () => {
    atomStore.set(memoryListMapAtom, { c: [] });
    expect(merge({ ...pinnedLocally, cid: 'c' })).toMatchObject({ memories: '', memoryList: [] });
  });

  it('fills the cache if the conversation is missing there', () => {
    merge({ cid: 'c', memoryList: pinnedLocally.memoryList });
    expect(atomStore.get(memoryListMapAtom)).toEqual({ c: pinnedLocally.memoryList });
  });
});
