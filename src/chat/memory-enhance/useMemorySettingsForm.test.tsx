import { QueryClientProvider } from '@tanstack/react-query';
import { act, waitFor } from '@testing-library/react-native';
import { renderRouter } from 'expo-router/testing-library';
import { useEffect } from 'react';
import { queryClient } from '@/core/query';
import { getContacts, setContacts, updateRole } from '@/core/state';
import { useContact } from '@/roles/contacts';
import { mockApi, storeSession } from '@/session/testing';
import { getSummary } from '../summary';
import { useMemorySettingsForm } from './useMemorySettingsForm';

jest.mock('../summary', () => ({ getSummary: jest.fn() }));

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

test('a save waits for the summary that is being generated, which it would lose', async () => {
  const putSettings = jest.fn(() => ({ body: { id: 'bot' } }));
  mockApi({
    'GET /v1/assets/detail': { body: { asset: { balance: 5 } } },
    'POST /v1/ai/text/check': { body: { isApproved: true } },
    'PUT /v1/bot/bot': putSettings,
  });
  let finishSummary = (_: Awaited<ReturnType<typeof getSummary>>) => {};
  jest.mocked(getSummary).mockReturnValue(new Promise((resolve) => (finishSummary = resolve)));
  act(() => screen.change({ interval: 20, prompt: 'Sum up.' }));
  act(() => screen.generateSummary());
  await waitFor(() => expect(getSummary).toHaveBeenCalled());
  expect(screen.canSave).toBe(false);
  await act(() => screen.save());
  expect(putSettings).not.toHaveBeenCalled();

  await act(async () =>
    finishSummary({ summary: 'They met twice.', lastSummaryIndex: 2, lastSummarizedAt: 2 }),
  );
  await act(() => screen.save());
  expect(getContacts()[0]!.autoSummary).toMatchObject({ interval: 20, summary: 'They met twice.' });
});
