import { renderHook, waitFor } from '@testing-library/react-native';
import { AppState, type AppStateStatus } from 'react-native';
import { adAttributionClient, type TrackingPermissionStatus } from '@/platform/attribution';
import { sensorTrack } from '../analytics';
import { apiClient } from '../api';
import { API_STORAGES } from '../app';
import { atomStore, attPromptShownAtom, SyncStorage } from '../state';
import { updateAdjustInfo } from './updateAdjustInfo';
import { useAdjust } from './useAdjust';

let mockPathname = '/';
jest.mock('expo-router', () => ({ usePathname: () => mockPathname }));
jest.mock('../api', () => ({ apiClient: { patch: jest.fn() } }));
jest.mock('@/platform/attribution', () => ({
  adAttributionClient: {
    needsPermission: true,
    start: jest.fn(),
    stop: jest.fn(),
    requestTrackingPermission: jest.fn(),
    getIdfa: jest.fn(),
    getAdid: jest.fn(),
    getAttribution: jest.fn(),
  },
}));

const client = jest.mocked(adAttributionClient);
const click = jest.spyOn(sensorTrack, 'click').mockImplementation();

beforeEach(() => {
  jest.clearAllMocks();
  jest.spyOn(console, 'warn').mockImplementation();
  mockPathname = '/';
  Object.assign(AppState, { currentState: 'active' });
  atomStore.set(attPromptShownAtom, false);
  SyncStorage.setItem(API_STORAGES.ACCESS_TOKEN, 'token');
});

it.each<[TrackingPermissionStatus | Error, string[]]>([
  ['denied', ['cancel']],
  ['granted', ['proceed']],
  ['undetermined', []],
  [new Error('no answer'), []],
])('asks once for permission to track; the answer is %s', async (answer, trackedChoices) => {
  if (answer instanceof Error) client.requestTrackingPermission.mockRejectedValue(answer);
  else client.requestTrackingPermission.mockResolvedValue(answer);
  mockPathname = '/setting';
  const { rerender } = renderHook(useAdjust);
  expect(client.requestTrackingPermission).not.toHaveBeenCalled();

  for (mockPathname of ['/', '/setting', '/']) {
    rerender(undefined);
    await waitFor(() => expect(atomStore.get(attPromptShownAtom)).toBe(true));
  }
  expect(client.requestTrackingPermission).toHaveBeenCalledTimes(1);
  expect(click.mock.calls.map(([, properties]) => properties?.content_info)).toEqual(
    trackedChoices.map((content) => ({ content })),
  );
});

it('asks only when no other system dialog is open, because iOS would show no dialog', async () => {
  client.requestTrackingPermission.mockResolvedValue('granted');
  let changeAppState = (_state: AppStateStatus) => {};
  Object.assign(AppState, { currentState: 'inactive' });
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_event, listener) => {
    changeAppState = listener;
    return { remove: jest.fn() };
  });
  renderHook(useAdjust);
  await new Promise(process.nextTick);
  expect(client.requestTrackingPermission).not.toHaveBeenCalled();
  expect(atomStore.get(attPromptShownAtom)).toBe(false);

  changeAppState('active');
  await waitFor(() => expect(atomStore.get(attPromptShownAtom)).toBe(true));
  expect(client.requestTrackingPermission).toHaveBeenCalledTimes(1);
});

it('does not ask before the sign-in', () => {
  SyncStorage.removeItem(API_STORAGES.ACCESS_TOKEN);
  renderHook(useAdjust);
  expect(client.requestTrackingPermission).not.toHaveBeenCalled();
});

it('sends the known data about the installation, and no request if there is none', async () => {
  client.getIdfa.mockResolvedValue(null);
  client.getAttribution.mockResolvedValue(null);
  client.getAdid.mockResolvedValueOnce('d1').mockResolvedValueOnce(null);
  await updateAdjustInfo();
  await updateAdjustInfo();
  expect(jest.mocked(apiClient.patch).mock.calls).toEqual([
    ['/v1/user/device/adjust', { adid: 'd1' }],
  ]);
});
