import type * as State from '.';

type StateModule = typeof State;

// Ignore this warning. It appears because the tests load the state library several times.
allowLogs('Detected multiple Jotai instances');

/** Simulates a start of the app with these stored values. */
function startWith(stored: Record<string, string>): StateModule {
  localStorage.clear();
  for (const [key, text] of Object.entries(stored)) localStorage.setItem(key, text);
  let state!: StateModule;
  jest.isolateModules(() => {
    state = require('.') as StateModule;
  });
  return state;
}

describe('persisted atoms', () => {
  test('an update before the first component uses an atom keeps the stored value', () => {
    const state = startWith({ contacts: JSON.stringify([{ id: 'a', name: 'Ann' }]) });
    state.setContacts((contacts) => [...contacts, { id: 'b', name: 'Ben' }]);
    expect(JSON.parse(localStorage.getItem('contacts')!)).toHaveLength(2);
    expect(state.getContacts().map(({ name }) => name)).toEqual(['Ann', 'Ben']);
  });

  test('a corrupt text is read as the default, and stays stored until the next write', () => {
    const state = startWith({ config: '{"current' });
    expect(state.atomStore.get(state.configAtom)).toEqual(state.DEFAULT_CHAT_CONFIG);
    expect(localStorage.getItem('config')).toBe('{"current');
    state.atomStore.set(state.configAtom, (config) => ({ ...config, currentTheme: 'blue' }));
    expect(JSON.parse(localStorage.getItem('config')!).currentTheme).toBe('blue');
  });

  test.each([
    ['true', true],
    ['false', false],
    [undefined, false],
  ])('the sign-up flag stored as %s reads as %s, also after a reset', (text, expected) => {
    const state = startWith(text === undefined ? {} : { is_signup: text });
    expect(state.atomStore.get(state.isSignupAtom)).toBe(expected);
    state.atomStore.set(state.isSignupAtom, !expected);
    state.atomStore.set(state.isSignupAtom, state.RESET);
    expect(state.atomStore.get(state.isSignupAtom)).toBe(expected);
    expect(localStorage.getItem('is_signup')).toBeNull();
  });
});

test('signing out resets the state of the account, but not that of the device', () => {
  const state = startWith({
    contacts: '[{"id":"a","name":"Ann"}]',
    chat_glass_effect_enabled: 'false',
    color_scheme_preference: '"dark"',
  });
  state.atomStore.set(state.unreadAtom, [{ contactId: 'a', count: 2 }]);
  state.atomStore.set(state.selectedTopicAtom, { text: 'a secret' });
  state.atomStore.set(state.messageTranslationsAtom, { m: 'translated' });
  state.setFirstCidFetchEnded(true);
  state.resetAll();
  expect(state.getContacts()).toEqual([]);
  expect(localStorage.getItem('contacts')).toBeNull();
  expect(state.atomStore.get(state.unreadAtom)).toEqual([]);
  expect(state.atomStore.get(state.selectedTopicAtom)).toBeNull();
  expect(state.atomStore.get(state.chatGlassEffectEnabledAtom)).toBe(true);
  expect(state.hasFirstCidFetchEnded()).toBe(false);
  expect(state.atomStore.get(state.colorSchemePreferenceAtom)).toBe('dark');
  expect(state.atomStore.get(state.messageTranslationsAtom)).toEqual({ m: 'translated' });
});

test('while the storage is full, the app continues with the values in memory and warns the user once', () => {
  const state = startWith({});
  const showWarning = jest.fn();
  state.onStorageFull(showWarning);
  const full = jest.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('The quota has been exceeded.', 'QuotaExceededError');
  });
  state.setContacts(() => [{ id: 'a', name: 'Ann' }]);
  state.updateRole('a', { name: 'Anna' });
  const anna = [{ id: 'a', name: 'Anna' }];
  expect(state.getContacts()).toEqual(anna);
  // The storage is full. `getItem` must still return the newest change, because backups use it.
  expect(state.SyncStorage.getItem('contacts')).toBe(JSON.stringify(anna));
  expect(showWarning).toHaveBeenCalledTimes(1);
  expect(localStorage.getItem('contacts')).toBeNull();
  full.mockRestore();
  state.flushPendingWrites();
  expect(localStorage.getItem('contacts')).toBe(JSON.stringify(anna));
});

test('changing a role stores it once, and not at all if nothing changes', () => {
  const state = startWith({ contacts: '[{"id":"a","name":"Ann"},{"id":"b","name":"Ben"}]' });
  const onChange = jest.fn();
  state.atomStore.sub(state.contactsAtom, onChange);
  const ben = state.getContacts()[1];
  state.updateRole('a', { name: 'Anna', status: 'asleep' });
  state.updateRole('a', { status: 'asleep', blocked: undefined });
  state.updateRole('a', ({ status, ...role }) => role);
  state.updateRole('nobody', { name: 'Nemo' });
  expect(onChange).toHaveBeenCalledTimes(2);
  expect(state.getContacts()).toEqual([{ id: 'a', name: 'Anna' }, ben]);
  expect(state.getContacts()[1]).toBe(ben);
});

describe('delayed writes of roles', () => {
  const ann = { id: 'a', name: 'Ann', lastMessage: 'Hi' };
  const ben = { id: 'b', name: 'Ben' };
  const stored = () => JSON.parse(localStorage.getItem('contacts') ?? 'null') as unknown;
  const show = (visibilityState: 'visible' | 'hidden') => {
    Object.defineProperty(document, 'visibilityState', {
      configurable: true,
      value: visibilityState,
    });
    document.dispatchEvent(new Event('visibilitychange'));
  };
  const startWithRoles = () => startWith({ contacts: JSON.stringify([ann, ben]) });

  beforeEach(() => {
    jest.useFakeTimers();
    show('visible');
  });
  afterEach(() => {
    jest.useRealTimers();
    Reflect.deleteProperty(document, 'visibilityState');
  });

  test('the changes during a reply are stored once', () => {
    const state = startWithRoles();
    const write = jest.spyOn(Storage.prototype, 'setItem');
    state.updateRole('a', { status: 'writing', isBusy: false });
    state.updateRole('a', { interactionCount: 4 });
    jest.advanceTimersByTime(6000);
    state.updateRole('a', { lastMessage: 'Rain' });
    expect(state.SyncStorage.getItem('contacts')).toBe(JSON.stringify(state.getContacts()));
    expect(write).not.toHaveBeenCalled();
    jest.advanceTimersByTime(6000);
    expect(write).toHaveBeenCalledTimes(1);
    write.mockRestore();
    expect(stored()).toEqual(state.getContacts());
    expect(state.getContacts()[0]).toMatchObject({ interactionCount: 4, lastMessage: 'Rain' });
  });

  test.each<[string, (state: StateModule) => void]>([
    ['adding a role', ({ setContacts }) => setContacts((all) => [{ id: 'c', name: 'Cy' }, ...all])],
    ['deleting a role', ({ setContacts }) => setContacts(([first]) => [first!])],
    ['blocking a role', ({ updateRole }) => updateRole('b', { blockedByUser: true })],
    ['unblocking a role', ({ updateRole }) => updateRole('a', { blocked: undefined, cid: 'c' })],
    ['reordering the roles', ({ setContacts }) => setContacts((all) => all.toReversed())],
    ['hiding the page', () => show('hidden')],
    ['flushing the pending writes', ({ flushPendingWrites }) => flushPendingWrites()],
    ['listing the stored keys', ({ SyncStorage }) => void SyncStorage.getAllKeys()],
  ])('%s stores all changes immediately', (_, act) => {
    const state = startWithRoles();
    state.updateRole('a', { lastMessage: 'Rain' });
    expect(stored()).toEqual([ann, ben]);
    act(state);
    expect(stored()).toEqual(JSON.parse(JSON.stringify(state.getContacts())));
  });

  test('changes on a hidden page are stored immediately', () => {
    const state = startWithRoles();
    show('hidden');
    state.updateRole('a', { lastMessage: 'Rain' });
    expect(stored()).toEqual([{ ...ann, lastMessage: 'Rain' }, ben]);
  });

  test.each<[string, (state: StateModule) => void, unknown]>([
    ['signing out', ({ resetAll }) => resetAll(), null],
    ['restoring a backup', ({ SyncStorage }) => SyncStorage.setItem('contacts', '[]'), []],
  ])('%s discards the pending changes', (_, act, expected) => {
    const state = startWithRoles();
    state.updateRole('a', { lastMessage: 'Rain' });
    act(state);
    jest.runAllTimers();
    expect(stored()).toEqual(expected);
  });
});

describe('community jobs', () => {
  const job = { profileId: 'me', roleId: 'r', botId: 'b', target: 'comments' as const };

  test('a job for the comments of another post replaces the job and its start time', () => {
    const state = startWith({});
    const now = jest.spyOn(Date, 'now').mockReturnValue(1);
    state.watchCommunityJob({ ...job, postId: 'p1' });
    now.mockReturnValue(2);
    state.watchCommunityJob({ ...job, postId: 'p1' });
    expect(state.atomStore.get(state.communityJobsAtom)).toEqual([
      { ...job, postId: 'p1', startedAt: 1 },
    ]);
    state.watchCommunityJob({ ...job, postId: 'p2' });
    expect(state.atomStore.get(state.communityJobsAtom)).toEqual([
      { ...job, postId: 'p2', startedAt: 2 },
    ]);
    now.mockRestore();

    state.clearCommunityJob('me', 'r', 'b', 'comments', 1);
    expect(state.atomStore.get(state.communityJobsAtom)).toHaveLength(1);
    state.clearCommunityJob('me', 'r', 'b', 'comments', 2);
    expect(state.atomStore.get(state.communityJobsAtom)).toEqual([]);
  });
});

test.each([
  ['if there is no newer setting', {}, { a: true }],
  ['only if there is no newer setting', { immersive_roleplay_enabled: '{"c":true}' }, { c: true }],
])('settings of earlier versions are converted %s', (_, newer, expected) => {
  const state = startWith({
    immersive_roleplay_states: '{"a":{"enabled":true},"b":{"enabled":false},"x":null}',
    ...newer,
  });
  expect(state.atomStore.get(state.immersiveRoleplayEnabledMapAtom)).toEqual(expected);
  expect(localStorage.getItem('immersive_roleplay_states')).toBeNull();
});

test('a cache that is too large keeps only its last entries', () => {
  const { limitCacheSize } = startWith({});
  const cache = (size: number) =>
    Object.fromEntries(Array.from({ length: size }, (_, i) => [`m${i}`, i]));
  const full = cache(500);
  expect(limitCacheSize(full)).toBe(full);
  expect(Object.keys(limitCacheSize(cache(501)))).toEqual(
    Array.from({ length: 100 }, (_, i) => `m${i + 401}`),
  );
});
