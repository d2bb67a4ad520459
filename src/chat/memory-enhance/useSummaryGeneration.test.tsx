import { act, renderHook } from '@testing-library/react-native';
import { getSummary } from '../summary';
import { useSummaryGeneration } from './useSummaryGeneration';

jest.mock('@/core/balance', () => ({
  ensureMinBalanceOrShowTopUp: async () => true,
  useAssets: () => ({ refetch: jest.fn() }),
}));
jest.mock('../summary', () => ({ getSummary: jest.fn(async () => ({ summary: 'They met.' })) }));

test('a quick second press does not pay for a second summary', async () => {
  const takeSummary = jest.fn();
  const { result } = renderHook(() => useSummaryGeneration('chat', takeSummary));
  await act(async () => {
    const { run } = result.current;
    await Promise.all([run('Sum up.'), run('Sum up.')]);
  });
  expect(getSummary).toHaveBeenCalledTimes(1);
  expect(takeSummary).toHaveBeenCalledWith({ summary: 'They met.' });
  expect(result.current.isRunning).toBe(false);
});
