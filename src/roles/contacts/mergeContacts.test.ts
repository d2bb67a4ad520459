import { store } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import { memoryListMapAtom } from '../memories/memoryListCache';
import { convertContactToClient } from './convertToClient';
import { mergeContactsWithRemotePriority, mergeContactWithRemotePriority } from './mergeContacts';
import { mergeBotDetail } from './sourceBot';

const role = (id: string, fields: Partial<Contact> = {}): Contact => ({ id, name: id, ...fields });
const assistant = role(OFFICIAL_ASSISTANT_ID);

beforeEach(() => store.set(memoryListMapAtom, {}));

it.each([
  [true, ['B', 'A', assistant.id, 'C']],
  [false, ['B', 'A', assistant.id]],
])('orders the roles; orphans kept: %s', (keepOrphanLocal, ids) => {
  const local = [role('A'), role('C'), role('D'), assistant];
  const remote = [role('B'), role('D', { deleted: true }), role('A')];
  const merged = mergeContactsWithRemotePriority(local, remote, { keepOrphanLocal });
  expect(merged.map(({ id }) => id)).toEqual(ids);
});

it('takes what the server knows and keeps what only the device knows', () => {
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
  ['pinned elsewhere', 7, { pinned: true, pinnedAt: 7 }],
  ['released elsewhere', null, { pinned: false, pinnedAt: undefined }],
  ['kept by a server that knows nothing of pins', undefined, { pinned: true, pinnedAt: 5 }],
])('shows a chat as %s', (_, pinnedAt, shown) => {
  const remote = convertContactToClient({ id: 'A', pinnedAt });
  const local = role('A', { pinned: true, pinnedAt: 5 });
  expect(mergeContactWithRemotePriority(local, remote)).toMatchObject(shown);
});

it('keeps a pin that the server has not taken, until it says the same', () => {
  const read = (pinnedAt: number | null) => convertContactToClient({ id: 'A', pinnedAt });
  const own = role('A', { pinned: true, pinnedAt: 5, hasOwnPin: true });
  expect(mergeContactWithRemotePriority(own, read(null))).toMatchObject({ pinned: true });
  const agreed = mergeContactWithRemotePriority(own, read(7));
  expect(mergeContactWithRemotePriority(agreed, read(null))).toMatchObject({ pinned: false });
});

describe('a copy of a public role', () => {
  const listed = (nickname: string, settingVersion: string) =>
    convertContactToClient({ id: 'A', templateId: 'source', nickname, settingVersion });
  const source: Partial<Contact> = { name: 'Countess Ada', aiPersona: 'Counts', settingVersion: 7 };
  const taken = mergeBotDetail(listed('Ada', '1'), source, 'settings');

  it('keeps what it took from there', () => {
    const restarted = mergeContactWithRemotePriority(taken, listed('Ada', '1'));
    expect(restarted).toBe(taken);
    // A chat that was opened during the reading has changed the version here.
    const { settingVersion, ...outdated } = listed('Ada', '1');
    expect(mergeContactWithRemotePriority(taken, outdated as Contact)).toBe(taken);
  });

  const { ownVersion, ...storedBefore } = taken;
  it.each([
    ['was edited on another device', taken],
    ['an earlier version of the app has stored', storedBefore],
  ])('is as the server has it when it %s', (_, copy) => {
    const edited = mergeContactWithRemotePriority(copy, listed('My Ada', '2'));
    expect(edited).toMatchObject({ name: 'My Ada', settingVersion: '2' });
    expect(mergeContactWithRemotePriority(edited, listed('My Ada', '2'))).toBe(edited);
  });
});

it.each([
  ['v', 'Velvet'],
  ['another', undefined],
])('knows the name of voice %s as %s', (voiceId, voiceName) => {
  const local = role('A', { voice: { voiceId: 'v', frequency: 'never', voiceName: 'Velvet' } });
  const remote = role('A', { voice: { voiceId, frequency: 'always', voiceName: undefined } });
  expect(mergeContactWithRemotePriority(local, remote).voice).toEqual({
    voiceId,
    frequency: 'always',
    voiceName,
  });
});

it('gives back the same object for a role without news, also after a restart', () => {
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
  const own = { memories: 'older\nnewer', memoryList: [{ content: 'newest' }] };
  const merge = (fields: Partial<Contact>) =>
    mergeContactWithRemotePriority(role('A', fields), role('A'));

  it('keeps both forms of them', () => {
    const { memories, memoryList } = merge(own);
    expect(memories).toBe(own.memories);
    expect(memoryList?.map(({ content }) => content)).toEqual(['newest', 'newer', 'older']);
  });

  it('prefers the cache, even when that holds none', () => {
    store.set(memoryListMapAtom, { c: [] });
    expect(merge({ ...own, cid: 'c' })).toMatchObject({ memories: '', memoryList: [] });
  });

  it('fills the cache when it has none of this role', () => {
    merge({ cid: 'c', memoryList: own.memoryList });
    expect(store.get(memoryListMapAtom)).toEqual({ c: own.memoryList });
  });
});
