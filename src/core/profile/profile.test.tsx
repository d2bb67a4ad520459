import { notifyManager, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { LoginType } from '@/model';
import { sensorTrack } from '../analytics';
import { apiClient } from '../api';
import { queryClient } from '../query';
import { SyncStorage } from '../state';
import { getTascalId, getUserId, resetProfileLoaded, updateProfile, useProfile } from '.';

let mockPath = '/';
jest.mock('expo-router', () => ({ usePathname: () => mockPath }));
jest.mock('../api', () => ({ apiClient: { get: jest.fn(), patch: jest.fn() } }));
const get = jest.mocked(apiClient.get);
const patch = jest.mocked(apiClient.patch);

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

notifyManager.setScheduler((notify) => notify());
queryClient.setDefaultOptions({ queries: { retry: false } });
afterEach(() => queryClient.clear());

beforeEach(() => {
  mockPath = '/';
  SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
  resetProfileLoaded();
  jest.clearAllMocks();
});

test('screens share one profile and identify the user once', async () => {
  const startView = jest.spyOn(sensorTrack, 'startView');
  SyncStorage.setItem('user_id', 'stored');
  get.mockResolvedValue({
    uid: 'u1',
    uid2: 't1',
    nickname: ' Mei ',
    languageCode: 'id',
    googleId: 'g',
    phoneNumber: '1',
  });
  const { result } = renderHook(() => [useProfile(), useProfile()] as const, { wrapper });
  expect(result.current[0].profile).toMatchObject({ id: 'stored', uid2: '', name: '' });
  expect(result.current[0].profile.avatar).toBeTruthy();

  await waitFor(() => expect(result.current[0].profile.id).toBe('u1'));
  expect(result.current[1].profile).toMatchObject({ name: 'Mei', status: '', languageCode: 'ind' });
  expect(result.current[1].getLoginTypeFromSeverProfile()).toBe(LoginType.GOOGLE);
  expect([getUserId(), getTascalId()]).toEqual(['u1', 't1']);
  expect(get).toHaveBeenCalledTimes(1);
  expect(startView).toHaveBeenCalledTimes(1);

  get.mockResolvedValue({ uid: 'u1', nickname: 'Lan' });
  await act(async () => {
    expect(await result.current[0].update({ name: 'Lan' })).toMatchObject({ name: 'Lan' });
  });
  expect(result.current[1].profile.name).toBe('Lan');
  get.mockRejectedValue(new Error('offline'));
  await act(async () => {
    expect(await result.current[0].update({ name: 'Kim' })).toMatchObject({
      id: 'u1',
      name: 'Kim',
    });
  });
  expect(result.current[1].profile.name).toBe('Kim');
  patch.mockRejectedValueOnce(new Error('offline'));
  await act(() => expect(result.current[0].update({ name: 'Bo' })).rejects.toThrow('offline'));
  expect(result.current[1].profile.name).toBe('Kim');
});

test('a screen that opens during a sign-out does not prevent identifying the next user', async () => {
  get.mockResolvedValueOnce({ uid: 'anna' }).mockResolvedValueOnce({ uid: 'ben' });
  const { result } = renderHook(() => useProfile(), { wrapper });
  await waitFor(() => expect(getUserId()).toBe('anna'));
  resetProfileLoaded();
  renderHook(() => useProfile(), { wrapper });
  await act(() => result.current.refetch());
  expect(getUserId()).toBe('ben');
});

test('the sign-in screen does not fetch the profile', () => {
  mockPath = '/setting/sign-in';
  renderHook(() => useProfile(), { wrapper });
  expect(get).not.toHaveBeenCalled();
});

test('an update sends only the given fields, using the names of the backend', async () => {
  await updateProfile({ name: 'Mei', status: '', languageCode: 'ind' });
  await updateProfile({ birthday: '2000-01-02' });
  expect(JSON.parse(JSON.stringify(patch.mock.calls))).toEqual([
    ['/v1/user/profile', { nickname: 'Mei', tagline: '', languageCode: 'id' }],
    ['/v1/user/profile', { birthday: '2000-01-02' }],
  ]);
});
