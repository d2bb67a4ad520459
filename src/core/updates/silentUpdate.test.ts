import { NIL_BUNDLE_ID, type AppUpdater, type AvailableUpdate } from '@/platform/updates';
import { sensorTrack } from '../analytics';
import { STORAGE_KEYS } from '../state/storageKeys';
import { scheduleStorageWrite } from '../state/pendingWrites';
import {
  runSilentProductionHotUpdate,
  runSilentProductionHotUpdateOnce,
  type SilentUpdateOptions,
} from './silentUpdate';

const PENDING = STORAGE_KEYS.HOT_UPDATE_PENDING_BUNDLE_ID;
const track = jest.spyOn(sensorTrack, 'track').mockImplementation();
const logger = { error: jest.fn() };

const newest: AvailableUpdate = {
  id: 'new',
  shouldForceUpdate: false,
  download: async () => true,
};

const makeClient = (changes: Partial<AppUpdater> = {}): AppUpdater => ({
  start: jest.fn(),
  getBundleId: () => 'running',
  getBuiltInBundleId: () => 'built-in',
  getChannel: () => 'production',
  getCohort: () => '1',
  checkForUpdate: jest.fn(async () => newest),
  reload: jest.fn(async () => undefined),
  getCrashHistory: () => [],
  clearCrashHistory: () => true,
  ...changes,
});

const options = (client: Partial<AppUpdater> = {}): SilentUpdateOptions => ({
  isBetaUser: false,
  isHotUpdaterEnabled: true,
  client: makeClient(client),
  logger,
});

beforeEach(() => {
  localStorage.clear();
  track.mockClear();
});

const tracked = () =>
  track.mock.calls.map(([event, properties]) => {
    const { id, content } = properties!.content_info as { id: string; content?: string };
    return [event, id, ...(content ? [content] : [])];
  });

it.each<[string, Partial<AppUpdater>, string, string[][]]>([
  ['an update', {}, 'downloaded', [['hot_update_downloaded', 'new']]],
  [
    'a forced update',
    { checkForUpdate: async () => ({ ...newest, shouldForceUpdate: true }) },
    'reloaded',
    [['hot_update_downloaded', 'new']],
  ],
  [
    'a rollback to the built-in bundle',
    { checkForUpdate: async () => ({ ...newest, id: NIL_BUNDLE_ID }) },
    'downloaded',
    [['hot_update_downloaded', 'built-in']],
  ],
  ['no update', { checkForUpdate: async () => null }, 'upToDate', []],
  [
    'a failed download',
    { checkForUpdate: async () => ({ ...newest, download: async () => false }) },
    'failed',
    [['hot_update_failed', 'new', 'Hot update bundle download returned false']],
  ],
  [
    'an update whose check reported an error',
    {
      checkForUpdate: async ({ onError }) => {
        onError(new Error('bad signature'));
        return newest;
      },
    },
    'failed',
    [['hot_update_failed', 'running', 'bad signature']],
  ],
  [
    'an update client that throws',
    { checkForUpdate: async () => Promise.reject(new Error('')) },
    'failed',
    [['hot_update_failed', 'running', 'Unknown hot update error']],
  ],
])('handles %s', async (_, client, result, events) => {
  await expect(runSilentProductionHotUpdate(options(client))).resolves.toBe(result);
  expect(tracked()).toEqual(events);
});

it('stores pending changes before it restarts for a forced update', async () => {
  scheduleStorageWrite('draft', 'kept');
  const stored = [localStorage.getItem('draft')];
  const client = {
    checkForUpdate: async () => ({ ...newest, shouldForceUpdate: true }),
    reload: async () => void stored.push(localStorage.getItem('draft')),
  };
  await runSilentProductionHotUpdate(options(client));
  expect(stored).toEqual([null, '"kept"']);
});

it.each<[string, SilentUpdateOptions]>([
  ['beta users', { ...options(), isBetaUser: true }],
  ['users whose profile is not loaded', { ...options(), isBetaUser: undefined }],
  ['other channels', options({ getChannel: () => 'staging' })],
  ['builds with updates switched off', { ...options(), isHotUpdaterEnabled: false }],
])('skips the update for %s', async (_, skippedOptions) => {
  await expect(runSilentProductionHotUpdate(skippedOptions)).resolves.toBe('skipped');
  expect(skippedOptions.client!.checkForUpdate).not.toHaveBeenCalled();
});

it('tracks once that an update was applied, also for beta users', async () => {
  localStorage.setItem(PENDING, 'new');
  const running = (id: string) => ({ ...options({ getBundleId: () => id }), isBetaUser: true });
  await runSilentProductionHotUpdate(running('old'));
  expect(tracked()).toEqual([]);
  await runSilentProductionHotUpdate(running('new'));
  await runSilentProductionHotUpdate(running('new'));
  expect(tracked()).toEqual([['hot_update_applied', 'new']]);
});

it('runs only once, but does not count skipped runs', async () => {
  const skipped = { ...options(), isBetaUser: true };
  const runs = [skipped, options({ checkForUpdate: async () => null }), options()];
  await expect(Promise.all(runs.map(runSilentProductionHotUpdateOnce))).resolves.toEqual([
    'skipped',
    'upToDate',
    'skipped',
  ]);
});
