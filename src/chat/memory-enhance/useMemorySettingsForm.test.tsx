import { QueryClientProvider } from '@tanstack/react-query';
import { act } from '@testing-library/react-native';
import { renderRouter } from 'expo-router/testing-library';
import { useEffect } from 'react';
import { queryClient } from '@/core/query';
import { getContacts, setContacts, updateRole } from '@/core/state';
import { useContact } from '@/roles/contacts';
import { mockApi, storeSession } from '@/session/testing';
import { useMemorySettingsForm } from './useMemorySettingsForm';

allowLogs('Failed to fetch the configuration value');

let screen: ReturnType<typeof useMemorySettingsForm>;
function SettingsScreen() {
  const shown = useMemorySettingsForm(useContact('noa').contact!);
  useEffect(() => {
    screen = shown;
  });
  return null;
}

const autoSummary = { enabled: true, interval: 50, summary: 'They met.' };

beforeEach(() => {
  storeSession('anna');
  setContacts(() => [{ id: 'noa', serverId: 'bot', name: 'Noa', autoSummary }]);
  renderRouter(
    { index: SettingsScreen },
    {
      wrapper: ({ children }) => (
        <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
      ),
    },
  );
});
afterAll(() => queryClient.clear());

test('a summary that the user has changed back is replaced by a newer automatic summary', () => {
  act(() => screen.change({ summary: 'They met!' }));
  expect(screen.canSave).toBe(true);
  act(() => screen.change({ summary: 'They met.' }));
  act(() => updateRole('noa', { autoSummary: { ...autoSummary, summary: 'They met again.' } }));
  expect(screen.form.summary).toBe('They met again.');
  expect(screen.canSave).toBe(false);
});

test('the form shows no changes that a save in progress would not include', async () => {
  mockApi({
    'POST /v1/ai/text/check': { body: { isApproved: true } },
    'PUT /v1/bot/bot': { body: { id: 'bot' } },
  });
  act(() => screen.change({ interval: 20 }));
  let saving = Promise.resolve();
  act(() => void (saving = screen.save()));
  act(() => screen.change({ interval: 30 }));
  expect(screen.form.interval).toBe(20);
  await act(() => saving);
  expect(getContacts()[0]!.autoSummary).toMatchObject({ interval: 20 });
});
