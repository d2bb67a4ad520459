import type { UpdateClient, UpdateTools } from './types';

const published = { id: 'new', createdAt: '2026-03-01T00:00:00Z', metadata: {}, assets: [] };

interface Start {
  isSigned?: boolean;
  running?: string;
  builtAt?: string;
  runtimeVersion?: string;
}

const library = {
  setExtraParamAsync: jest.fn(async () => undefined),
  checkForUpdateAsync: jest.fn(async () => ({ isAvailable: true, manifest: published })),
  fetchUpdateAsync: jest.fn(async () => ({ isNew: true, manifest: published })),
  setUpdateRequestHeadersOverride: jest.fn(),
};
const headers = { 'expo-channel-name': 'production', 'x-build': '7' };

/** A start of the app on a phone: the client looks at the running bundle when it loads. */
function startApp({ isSigned = true, running = 'old', builtAt, runtimeVersion = '1' }: Start = {}) {
  jest.resetModules();
  const expoConfig = {
    extra: { areUpdatesSigned: isSigned },
    updates: { requestHeaders: headers },
  };
  jest.doMock('expo-constants', () => ({ __esModule: true, default: { expoConfig } }));
  jest.doMock('expo-updates', () => ({
    ...library,
    isEnabled: true,
    channel: 'production',
    isEmbeddedLaunch: running === 'old',
    updateId: running,
    runtimeVersion,
    createdAt: new Date(builtAt ?? '2026-01-01T00:00:00Z'),
  }));
  const { updateClient, updateTools } = require('./index.native') as {
    updateClient: UpdateClient;
    updateTools: UpdateTools;
  };
  const onError = jest.fn();
  updateClient.start({ baseUrl: 'https://updates.example', requestHeaders: {}, onError });
  const check = (channel?: string) =>
    updateClient.checkForUpdate({ strategy: 'fingerprint', requestHeaders: {}, onError, channel });
  return { client: updateClient, tools: updateTools, check, onError };
}

beforeEach(() => {
  localStorage.clear();
  jest.clearAllMocks();
});

it('takes no update in a build that could not check its signature', async () => {
  const { tools, check, onError } = startApp({ isSigned: false });
  expect(tools.isStarted()).toBe(false);
  await expect(check()).resolves.toBeNull();
  expect(onError).toHaveBeenCalledWith(expect.any(Error));
  expect(library.checkForUpdateAsync).not.toHaveBeenCalled();
});

it('reports an update that the library refuses', async () => {
  const { check, onError } = startApp();
  const refusal = new Error('Manifest signature is invalid');
  library.checkForUpdateAsync.mockRejectedValueOnce(refusal);
  await expect(check()).resolves.toBeNull();
  expect(onError).toHaveBeenCalledWith(refusal);
});

it.each<[string, Start, string[]]>([
  ['runs', { running: 'new' }, []],
  ['was given up for an older one', {}, ['new']],
  ['was overtaken by a newer build', { builtAt: '2026-04-01T00:00:00Z' }, []],
  ['was made for another build', { runtimeVersion: '2' }, []],
])('knows at the next start whether a bundle crashed: it %s', async (_, next, crashed) => {
  const { client, check } = startApp();
  await expect((await check())!.download()).resolves.toBe(true);
  expect(client.getCrashHistory()).toEqual([]);

  const later = startApp(next).client;
  expect(later.getCrashHistory()).toEqual(crashed);
  expect(later.getMinBundleId()).toBe('old');
  later.clearCrashHistory();
  expect(later.getCrashHistory()).toEqual([]);
});

describe('another channel', () => {
  const getSentHeaders = () =>
    library.setUpdateRequestHeadersOverride.mock.lastCall as unknown as [object | null] | undefined;
  const BETA = [{ ...headers, 'expo-channel-name': 'beta' }];

  it('is left again after a check, until an update of it is installed', async () => {
    const { client, tools, check } = startApp();
    library.checkForUpdateAsync.mockRejectedValueOnce(new Error('offline'));
    await expect(check('beta')).resolves.toBeNull();
    expect(library.setUpdateRequestHeadersOverride.mock.calls).toEqual([BETA, [null]]);

    const update = (await check('beta'))!;
    library.fetchUpdateAsync.mockRejectedValueOnce(new Error('offline'));
    await expect(update.download()).rejects.toThrow('offline');
    expect(getSentHeaders()).toEqual([null]);

    expect(client.getChannel()).toBe('production');

    await update.download();
    expect(getSentHeaders()).toEqual(BETA);
    expect(client.getChannel()).toBe('beta');
    expect([tools.resetChannel(), tools.resetChannel()]).toEqual([true, false]);
    expect(getSentHeaders()).toEqual([null]);
  });
});
