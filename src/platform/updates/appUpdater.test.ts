import type { AppUpdateDebugTools, AppUpdater } from './types';

const publishedManifest = {
  id: 'new',
  createdAt: '2026-03-01T00:00:00Z',
  metadata: {},
  assets: [],
};

interface StartOptions {
  isSigned?: boolean;
  running?: string;
  builtAt?: string;
  runtimeVersion?: string;
  channel?: string;
}

const mockUpdates = {
  setExtraParamAsync: jest.fn(async () => undefined),
  checkForUpdateAsync: jest.fn(async () => ({ isAvailable: true, manifest: publishedManifest })),
  fetchUpdateAsync: jest.fn(async () => ({ isNew: true, manifest: publishedManifest })),
  setUpdateRequestHeadersOverride: jest.fn(),
};
const headers = { 'expo-channel-name': 'production', 'x-build': '7' };

/**
 * Simulates a start of the app. Loads the module again, because it reads the running bundle when it
 * is loaded.
 */
function startApp({
  isSigned = true,
  running = 'old',
  builtAt,
  runtimeVersion = '1',
  channel = 'production',
}: StartOptions = {}) {
  jest.resetModules();
  const builtInConfig = {
    extra: { areUpdatesSigned: isSigned },
    updates: { requestHeaders: headers },
  };
  jest.doMock('expo', () => ({
    requireOptionalNativeModule: () => ({ manifest: JSON.stringify(builtInConfig) }),
  }));
  // The running update's `expoConfig` may lack settings, so the updater must not use it.
  jest.doMock('expo-constants', () => ({ __esModule: true, default: { expoConfig: {} } }));
  jest.doMock('expo-updates', () => ({
    ...mockUpdates,
    isEnabled: true,
    channel,
    isEmbeddedLaunch: running === 'old',
    updateId: running,
    runtimeVersion,
    createdAt: new Date(builtAt ?? '2026-01-01T00:00:00Z'),
  }));
  const { appUpdater, appUpdateDebugTools } = require('./index.native') as {
    appUpdater: AppUpdater;
    appUpdateDebugTools: AppUpdateDebugTools;
  };
  const onError = jest.fn();
  appUpdater.start({ baseUrl: 'https://updates.example', onError });
  const check = (channel?: string) =>
    appUpdater.checkForUpdate({ strategy: 'fingerprint', onError, channel });
  return { client: appUpdater, tools: appUpdateDebugTools, check, onError };
}

beforeEach(() => {
  localStorage.clear();
  jest.clearAllMocks();
});

it('finds no updates in a build that cannot check signatures', async () => {
  const { tools, check, onError } = startApp({ isSigned: false });
  expect(tools.isStarted()).toBe(false);
  await expect(check()).resolves.toBeNull();
  expect(onError).toHaveBeenCalledWith(expect.any(Error));
  expect(mockUpdates.checkForUpdateAsync).not.toHaveBeenCalled();
});

it('reports an error if the update is refused', async () => {
  const { check, onError } = startApp();
  const error = new Error('Manifest signature is invalid');
  mockUpdates.checkForUpdateAsync.mockRejectedValueOnce(error);
  await expect(check()).resolves.toBeNull();
  expect(onError).toHaveBeenCalledWith(error);
});

it.each<[string, StartOptions, string[]]>([
  ['is running', { running: 'new' }, []],
  ['was replaced by an older bundle', {}, ['new']],
  ['is older than a new build', { builtAt: '2026-04-01T00:00:00Z' }, []],
  ['has another runtime version', { runtimeVersion: '2' }, []],
])(
  'finds out at the next start whether a downloaded bundle has crashed, if it %s',
  async (_, next, crashed) => {
    const { client, check } = startApp();
    await expect((await check())!.download()).resolves.toBe(true);
    expect(client.getCrashHistory()).toEqual([]);

    const later = startApp(next).client;
    expect(later.getCrashHistory()).toEqual(crashed);
    expect(later.getBuiltInBundleId()).toBe('old');
    later.clearCrashHistory();
    expect(later.getCrashHistory()).toEqual([]);
  },
);

describe('another channel', () => {
  const getSentHeaders = () =>
    mockUpdates.setUpdateRequestHeadersOverride.mock.lastCall as unknown as
      [object | null] | undefined;
  const BETA = [{ ...headers, 'expo-channel-name': 'beta' }];

  it('is used only during a check, until an update from it is downloaded', async () => {
    const { client, tools, check } = startApp();
    mockUpdates.checkForUpdateAsync.mockRejectedValueOnce(new Error('offline'));
    await expect(check('beta')).resolves.toBeNull();
    expect(mockUpdates.setUpdateRequestHeadersOverride.mock.calls).toEqual([BETA, [null]]);

    const update = (await check('beta'))!;
    mockUpdates.fetchUpdateAsync.mockRejectedValueOnce(new Error('offline'));
    await expect(update.download()).rejects.toThrow('offline');
    expect(getSentHeaders()).toEqual([null]);

    expect(client.getChannel()).toBe('production');

    await update.download();
    expect(getSentHeaders()).toEqual(BETA);
    expect(client.getChannel()).toBe('beta');
    expect([tools.resetChannel(), tools.resetChannel()]).toEqual([true, false]);
    expect(getSentHeaders()).toEqual([null]);
  });

  it('is left at the next start if the app was closed during a check', async () => {
    const { check } = startApp();
    const isChecking = new Promise<void>((resolve) => {
      mockUpdates.checkForUpdateAsync.mockImplementationOnce(() => {
        resolve();
        return new Promise(() => undefined);
      });
    });
    void check('beta');
    await isChecking;
    expect(getSentHeaders()).toEqual(BETA);

    const { client } = startApp({ channel: 'beta' });
    expect(client.getChannel()).toBe('production');
    expect(getSentHeaders()).toEqual([null]);
    expect(startApp({ channel: 'beta' }).client.getChannel()).toBe('beta');
  });
});
