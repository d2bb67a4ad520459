/*
 * Runs the real panel hook against a fake updater, toast and confirmation dialog. The cases call
 * panel actions as the cards do, then compare the status, the messages and the number of restarts.
 * One test controls the order in which a check and a confirmation end, and the last table tests
 * the channel rules without rendering.
 */
import { act, renderHook } from '@testing-library/react-native';
import { toast } from '@/platform/toast';
import { appUpdater, type AvailableUpdate } from '@/platform/updates';
import { confirm } from '../parts/confirm';
import { getUpdateChannelSwitchProblem, type AppRuntimeInfo } from './runtimeInfo';
import { useAppUpdatePanel, type AppUpdatePanelState } from './useAppUpdatePanel';

// Jest moves this call above the imports, so the hook already loads the fake updater. Only
// `start`, `checkForUpdate` and `reload` are mock functions; the other answers are fixed.
jest.mock('@/platform/updates', () => ({
  appUpdater: {
    start: jest.fn(),
    getBundleId: () => 'old',
    getBuiltInBundleId: () => 'old',
    getChannel: () => 'production',
    getCohort: () => '7',
    getCrashHistory: () => [],
    checkForUpdate: jest.fn(),
    reload: jest.fn(async () => undefined),
  },
  appUpdateDebugTools: {
    isStarted: () => true,
    getDefaultChannel: () => 'production',
    getFingerprint: () => '1',
    useDownloadProgress: () => ({ progress: 0, isDownloaded: false }),
    // False means that the channel was already the default, so a reset here shows a toast and does
    // not restart.
    resetChannel: () => false,
  },
}));
// The app calls both `toast()` and `toast.error()`, so the fake must be a function with a
// property.
jest.mock('@/platform/toast', () => {
  const mockToast = Object.assign(jest.fn(), { error: jest.fn() });
  return { toast: mockToast };
});

jest.mock('../parts/confirm', () => ({ confirm: jest.fn(async () => true) }));

const check = jest.mocked(appUpdater.checkForUpdate);
/**
 * The cases spread this object and override one field, such as `shouldForceUpdate`.
 */
const newest: AvailableUpdate = {
  id: 'new',
  shouldForceUpdate: false,
  download: async () => true,
};

beforeEach(() => {
  // Clears the recorded calls but keeps the implementations, so `confirm` still resolves to true.
  jest.clearAllMocks();
  jest.spyOn(console, 'error').mockImplementation();
});

type Action = (panel: AppUpdatePanelState) => Promise<void>;
const find: Action = (panel) => panel.check();
const findBeta: Action = (panel) => panel.check('beta');
const download: Action = (panel) => panel.downloadFound();
const switchToBeta: Action = (panel) => panel.switchTo('beta');
const resetChannel: Action = (panel) => panel.resetChannel();

// Columns: name, result of the search, actions in order, final status, last toast, and whether the
// app restarts.
it.each<[string, AvailableUpdate | null, Action[], string, string, boolean]>([
  ['finds no update', null, [find], 'upToDate', '当前已是最新版本', false],
  [
    'finds no update on another channel',
    null,
    [switchToBeta],
    'upToDate',
    'beta 没有可用更新，channel 不会变化',
    false,
  ],
  ['downloads an update', newest, [find, download], 'ready', '更新已下载，重启后生效', false],
  [
    'keeps a found update if the channel is already the default',
    newest,
    [find, resetChannel],
    'updateAvailable',
    '当前已经是默认 channel',
    false,
  ],
  [
    'restarts after a forced update',
    { ...newest, shouldForceUpdate: true },
    [find, download],
    'reloading',
    '强制更新已下载，正在重启',
    true,
  ],
  [
    'restarts after an update of another channel',
    newest,
    [findBeta, download],
    'reloading',
    'beta channel 已下载，正在重启',
    true,
  ],
  [
    'switches to another channel',
    newest,
    [switchToBeta],
    'reloading',
    '已安装 beta channel 更新，正在重启',
    true,
  ],
])('%s', async (_, update, actions, status, toastText, restarts) => {
  check.mockResolvedValue(update);
  const { result } = renderHook(useAppUpdatePanel);
  // Each action must read `result.current` again. `downloadFound` uses `found` from its own
  // render, so the panel from before the search would find nothing to download.
  for (const action of actions) await act(() => action(result.current));
  expect(result.current.status).toBe(status);
  expect(toast).toHaveBeenLastCalledWith(toastText);
  expect(appUpdater.reload).toHaveBeenCalledTimes(restarts ? 1 : 0);
});

// The reset starts while the check is running, but the check ends first with 'upToDate'. The reset
// then changes nothing, so that status must remain. If the hook remembered the status from the
// button press, it would bring back 'checking' with no check running.
it('does not return to "checking" if a check ends before the user confirms a reset', async () => {
  let confirmReset = () => {};
  // Applies to one call only, so later tests get the immediate confirmation again.
  jest
    .mocked(confirm)
    .mockReturnValueOnce(new Promise((resolve) => (confirmReset = () => resolve(true))));
  let endCheck = () => {};
  check.mockReturnValue(new Promise((resolve) => (endCheck = () => resolve(null))));
  const { result } = renderHook(useAppUpdatePanel);
  // `void` leaves the promise pending, as awaiting it would block the test until `endCheck` runs.
  act(() => void result.current.check());
  act(() => void result.current.resetChannel());
  await act(async () => endCheck());
  await act(async () => confirmReset());
  expect(result.current.status).toBe('upToDate');
});

// Columns: name, action, preparation of the fake, error text in the panel, and toast text. The
// last two differ where the toast names the failed task and the panel gives the cause.
it.each<[string, Action, () => void, string, string]>([
  [
    'an invalid update',
    find,
    () =>
      check.mockImplementation(async ({ onError }) => {
        // Reports an error and still returns an update, to show that the error wins.
        onError(new Error('bad signature'));
        return newest;
      }),
    'bad signature',
    '检测更新失败',
  ],
  [
    'a failed download',
    switchToBeta,
    () => check.mockResolvedValue({ ...newest, download: async () => false }),
    'beta channel 更新包下载失败',
    '切换 channel 失败',
  ],
  [
    'a missing channel',
    (panel) => panel.switchTo(''),
    () => undefined,
    '请输入目标 channel',
    '请输入目标 channel',
  ],
])('shows an error after %s', async (_, action, prepare, errorText, toastText) => {
  prepare();
  const { result } = renderHook(useAppUpdatePanel);
  await act(() => action(result.current));
  expect(result.current).toMatchObject({ status: 'error', errorText });
  expect(toast.error).toHaveBeenCalledWith(toastText);
  // After an error the app must keep running, even when the action was a switch that normally ends
  // in a restart.
  expect(appUpdater.reload).not.toHaveBeenCalled();
});

it.each([
  ['', 'production', '请输入目标 channel'],
  ['beta', 'production', undefined],
  ['production', 'beta', '返回默认 channel 请使用“重置 channel”，不要检查默认 channel'],
  ['test', 'beta', '当前已切到 beta，请先重置 channel 并重启后再切换'],
  ['beta', 'beta', undefined],
])('switching to the channel "%s" from %s: %s', (target, channel, blocker) => {
  // The cast suffices because the function reads only these two fields.
  const info = { channel, defaultChannel: 'production' } as AppRuntimeInfo;
  expect(getUpdateChannelSwitchProblem(target, info)).toBe(blocker);
});
