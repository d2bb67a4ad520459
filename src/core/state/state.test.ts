import type * as State from '.';

type StateModule = typeof State;

/** The state as it is after a start with these stored texts. */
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
  test('an update before anything observes the list keeps what is stored', () => {
    const state = startWith({ contacts: JSON.stringify([{ id: 'a', name: 'Ann' }]) });
    state.setContacts((contacts) => [...contacts, { id: 'b', name: 'Ben' }]);
    expect(JSON.parse(localStorage.getItem('contacts')!)).toHaveLength(2);
    expect(state.getContacts().map(({ name }) => name)).toEqual(['Ann', 'Ben']);
  });

  test('unreadable text gives the default and stays until the next write', () => {
    const state = startWith({ config: '{"current' });
    expect(state.store.get(state.configAtom)).toEqual(state.DEFAULT_CHAT_CONFIG);
    expect(localStorage.getItem('config')).toBe('{"current');
    state.store.set(state.configAtom, (config) => ({ ...config, currentTheme: 'blue' }));
    expect(JSON.parse(localStorage.getItem('config')!).currentTheme).toBe('blue');
  });

  test.each([
    ['true', true],
    ['false', false],
    [undefined, false],
  ])('the sign-up flag stored as %s reads as %s, also after a reset', (text, expected) => {
    const state = startWith(text === undefined ? {} : { is_signup: text });
    expect(state.store.get(state.isSignupAtom)).toBe(expected);
    state.store.set(state.isSignupAtom, !expected);
    state.store.set(state.isSignupAtom, state.RESET);
    expect(state.store.get(state.isSignupAtom)).toBe(expected);
    expect(localStorage.getItem('is_signup')).toBeNull();
  });
});

test('a sign-out forgets the account and keeps the device', () => {
  const state = startWith({
    contacts: '[{"id":"a","name":"Ann"}]',
    chat_glass_effect_enabled: 'false',
    color_scheme_preference: '"dark"',
  });
  state.store.set(state.unreadAtom, [{ contactId: 'a', count: 2 }]);
  state.store.set(state.selectedTopicAtom, { text: 'a secret' });
  state.store.set(state.messageTranslationsAtom, { m: 'translated' });
  state.setBindCidReadyEmitted(true);
  state.resetAll();
  expect(state.getContacts()).toEqual([]);
  expect(localStorage.getItem('contacts')).toBeNull();
  expect(state.store.get(state.unreadAtom)).toEqual([]);
  expect(state.store.get(state.selectedTopicAtom)).toBeNull();
  expect(state.store.get(state.chatGlassEffectEnabledAtom)).toBe(true);
  expect(state.getBindCidReadyEmitted()).toBe(false);
  expect(state.store.get(state.colorSchemePreferenceAtom)).toBe('dark');
  expect(state.store.get(state.messageTranslationsAtom)).toEqual({ m: 'translated' });
});

test('what finds no room in the storage still holds, and the user is told once', () => {
  const state = startWith({});
  const tellUser = jest.fn();
  state.onStorageFull(tellUser);
  const full = jest.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('The quota has been exceeded.', 'QuotaExceededError');
  });
  state.setContacts(() => [{ id: 'a', name: 'Ann' }]);
  state.changeRole('a', { name: 'Anna' });
  const anna = [{ id: 'a', name: 'Anna' }];
  expect(state.getContacts()).toEqual(anna);
  // A backup reads the text, and must not miss what came last.
  expect(state.SyncStorage.getItem('contacts')).toBe(JSON.stringify(anna));
  expect(tellUser).toHaveBeenCalledTimes(1);
  expect(localStorage.getItem('contacts')).toBeNull();
  full.mockRestore();
  state.writeWaiting();
  expect(localStorage.getItem('contacts')).toBe(JSON.stringify(anna));
});

test('a role is written once for all that changes, and not at all for nothing', () => {
  const state = startWith({ contacts: '[{"id":"a","name":"Ann"},{"id":"b","name":"Ben"}]' });
  const written = jest.fn();
  state.store.sub(state.contactsAtom, written);
  const ben = state.getContacts()[1];
  state.changeRole('a', { name: 'Anna', status: 'asleep' });
  state.changeRole('a', { status: 'asleep', blocked: undefined });
  state.changeRole('a', ({ status, ...role }) => role);
  state.changeRole('nobody', { name: 'Nemo' });
  expect(written).toHaveBeenCalledTimes(2);
  expect(state.getContacts()).toEqual([{ id: 'a', name: 'Anna' }, ben]);
  expect(state.getContacts()[1]).toBe(ben);
});

describe('changes of the roles', () => {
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

  test('what a reply changes is written once', () => {
    const state = startWithRoles();
    const write = jest.spyOn(Storage.prototype, 'setItem');
    state.changeRole('a', { status: 'writing', isBusy: false });
    state.changeRole('a', { interactionCount: 4 });
    jest.advanceTimersByTime(6000);
    state.changeRole('a', { lastMessage: 'Rain' });
    expect(write).not.toHaveBeenCalled();
    jest.advanceTimersByTime(6000);
    expect(write).toHaveBeenCalledTimes(1);
    write.mockRestore();
    expect(stored()).toEqual(state.getContacts());
    expect(state.getContacts()[0]).toMatchObject({ interactionCount: 4, lastMessage: 'Rain' });
  });

  test.each<[string, (state: StateModule) => void]>([
    ['a new role', ({ setContacts }) => setContacts((all) => [{ id: 'c', name: 'Cy' }, ...all])],
    ['a deletion', ({ setContacts }) => setContacts(([first]) => [first!])],
    ['a block', ({ changeRole }) => changeRole('b', { blockedByUser: true })],
    ['an unblocking', ({ changeRole }) => changeRole('a', { blocked: undefined, cid: 'c' })],
    ['another order', ({ setContacts }) => setContacts((all) => all.toReversed())],
    ['a page that is hidden', () => show('hidden')],
    ['another tab that takes the chats', ({ writeWaiting }) => writeWaiting()],
    ['a reader of the stored text', ({ SyncStorage }) => void SyncStorage.getItem('contacts')],
    ['a reader of all that is stored', ({ SyncStorage }) => void SyncStorage.getAllKeys()],
  ])('%s waits for nothing, and brings along what waits', (_, happen) => {
    const state = startWithRoles();
    state.changeRole('a', { lastMessage: 'Rain' });
    expect(stored()).toEqual([ann, ben]);
    happen(state);
    expect(stored()).toEqual(JSON.parse(JSON.stringify(state.getContacts())));
  });

  test('a hidden page keeps nothing back', () => {
    const state = startWithRoles();
    show('hidden');
    state.changeRole('a', { lastMessage: 'Rain' });
    expect(stored()).toEqual([{ ...ann, lastMessage: 'Rain' }, ben]);
  });

  test.each<[string, (state: StateModule) => void, unknown]>([
    ['a sign-out', ({ resetAll }) => resetAll(), null],
    ['a restored backup', ({ SyncStorage }) => SyncStorage.setItem('contacts', '[]'), []],
  ])('nothing of what waits comes back after %s', (_, happen, left) => {
    const state = startWithRoles();
    state.changeRole('a', { lastMessage: 'Rain' });
    happen(state);
    jest.runAllTimers();
    expect(stored()).toEqual(left);
  });
});

describe('community jobs', () => {
  const job = { profileId: 'me', roleId: 'r', botId: 'b', target: 'comments' as const };

  test('comments of another post take the place and restart the clock', () => {
    const state = startWith({});
    const now = jest.spyOn(Date, 'now').mockReturnValue(1);
    state.watchCommunityJob({ ...job, postId: 'p1' });
    now.mockReturnValue(2);
    state.watchCommunityJob({ ...job, postId: 'p1' });
    expect(state.store.get(state.communityJobsAtom)).toEqual([
      { ...job, postId: 'p1', startedAt: 1 },
    ]);
    state.watchCommunityJob({ ...job, postId: 'p2' });
    expect(state.store.get(state.communityJobsAtom)).toEqual([
      { ...job, postId: 'p2', startedAt: 2 },
    ]);
    now.mockRestore();

    state.clearCommunityJob('me', 'r', 'b', 'comments', 1);
    expect(state.store.get(state.communityJobsAtom)).toHaveLength(1);
    state.clearCommunityJob('me', 'r', 'b', 'comments', 2);
    expect(state.store.get(state.communityJobsAtom)).toEqual([]);
  });
});

test.each([
  ['alone', {}, { a: true }],
  ['beside newer ones, which win', { immersive_roleplay_enabled: '{"c":true}' }, { c: true }],
])('switches of earlier versions are carried over %s', (_, newer, expected) => {
  const state = startWith({
    immersive_roleplay_states: '{"a":{"enabled":true},"b":{"enabled":false},"x":null}',
    ...newer,
  });
  expect(state.store.get(state.immersiveRoleplayEnabledMapAtom)).toEqual(expected);
  expect(localStorage.getItem('immersive_roleplay_states')).toBeNull();
});

test('a cache is cut to its last entries once it grew too large', () => {
  const { limitCacheSize } = startWith({});
  const cache = (size: number) =>
    Object.fromEntries(Array.from({ length: size }, (_, i) => [`m${i}`, i]));
  const full = cache(500);
  expect(limitCacheSize(full)).toBe(full);
  expect(Object.keys(limitCacheSize(cache(501)))).toEqual(
    Array.from({ length: 100 }, (_, i) => `m${i + 401}`),
  );
});
