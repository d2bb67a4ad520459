import { act, renderHook } from '@testing-library/react-native';
import { useLayoutEffect } from 'react';
import { apiClient } from '@/core/api';
import { appEvents, EVENTS } from '@/core/events';
import { setFirstCidFetchEnded, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { historyUpload } from './HistoryUpload';
import { useChatHistoryUpload } from './useChatHistoryUpload';

jest.mock('@/core/api', () => ({ apiClient: { getToken: jest.fn() } }));
jest.mock('./HistoryUpload', () => ({
  historyUpload: {
    subscribe: () => () => {},
    getSnapshot: jest.fn(),
    attach: () => () => {},
    startMigration: jest.fn(),
  },
}));

const start = jest.mocked(historyUpload.startMigration);
const state = { completedChatIds: [], pendingChatIds: [], failedChatIds: [], chatProgress: {} };
const snapshot = { state, isOnline: true } as never;

beforeEach(() => {
  localStorage.clear();
  setFirstCidFetchEnded(false);
  start.mockClear();
  jest.mocked(historyUpload.getSnapshot).mockReturnValue(snapshot);
  jest.mocked(apiClient.getToken).mockReturnValue('token');
});

const emit = (event: typeof EVENTS.BIND_CID_READY | typeof EVENTS.KV_MIGRATION_COMPLETED) =>
  act(() => {
    if (event === EVENTS.BIND_CID_READY) setFirstCidFetchEnded(true);
    else SyncStorage.setItem(STORAGE_KEYS.DB_MIGRATED, 'true');
    appEvents.emit(event);
  });

it('starts when the legacy chats are copied and all chats have conversations', () => {
  renderHook(useChatHistoryUpload);
  emit(EVENTS.BIND_CID_READY);
  expect(start).not.toHaveBeenCalled();
  emit(EVENTS.KV_MIGRATION_COMPLETED);
  expect(start).toHaveBeenCalledTimes(1);
});

it('starts if the last legacy chat is copied between the first render and its effects', () => {
  setFirstCidFetchEnded(true);
  renderHook(() => {
    useLayoutEffect(() => {
      SyncStorage.setItem(STORAGE_KEYS.DB_MIGRATED, 'true');
      appEvents.emit(EVENTS.KV_MIGRATION_COMPLETED);
    }, []);
    useChatHistoryUpload();
  });
  expect(start).toHaveBeenCalledTimes(1);
});

it('does not start again after it was completed', () => {
  SyncStorage.setItem('global_migration_state', JSON.stringify({ status: 'completed' }));
  renderHook(useChatHistoryUpload);
  emit(EVENTS.BIND_CID_READY);
  emit(EVENTS.KV_MIGRATION_COMPLETED);
  expect(start).not.toHaveBeenCalled();
});
