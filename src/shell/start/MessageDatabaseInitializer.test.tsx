import { act, render, waitFor } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { appEvents, EVENTS } from '@/core/events';
import { testDatabaseSettings } from '@/platform/database/testing';
import { isDatabaseInitialized } from '@/store';
import { MessageDatabaseInitializer } from './MessageDatabaseInitializer';

jest.mock('./SignedInUserBackgroundTasks', () => ({ SignedInUserBackgroundTasks: () => null }));
jest.mock('@/platform/toast', () => ({ toast: { error: jest.fn() } }));

it('opens the database when the user returns after freeing space on a full disk', async () => {
  expectLogs('quick_check error', 'Database initialization failed', 'initDatabase', 'giving up');
  const addListener = jest.spyOn(AppState, 'addEventListener');
  let attemptCount = 0;
  testDatabaseSettings.beforeStatement = (sql) => {
    if (sql !== 'PRAGMA quick_check;') return;
    attemptCount += 1;
    throw new Error('database or disk is full');
  };
  const { unmount } = render(<MessageDatabaseInitializer />);
  act(() => void appEvents.emit(EVENTS.CONTACTS_INITIALIZED));
  await waitFor(() => expect(attemptCount).toBe(3), { timeout: 10_000 });

  testDatabaseSettings.beforeStatement = null;
  act(() => addListener.mock.calls.forEach(([, onChange]) => onChange('active')));
  await waitFor(() => expect(isDatabaseInitialized()).toBe(true));
  unmount();
});
