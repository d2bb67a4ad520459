import { act, renderHook } from '@testing-library/react-native';
import { getSummary } from '../summary';
import { useSummaryGeneration } from './useSummaryGeneration';

jest.mock('@/core/balance', () => ({
  hasBalanceOrShowToast: async () => true,
  useAssets: () => ({ refetch: jest.fn() }),
}));
jest.mock('../summary', () => ({ getSummary: jest.fn(async () => ({ summary: 'They met.' })) }));

test('a quick second press does not pay for a second summary', async () => {
  const onSummary = jest.fn();
  const { result } = renderHook(() => useSummaryGeneration('chat', onSummary));
  await act(async () => {
    const { run } = result.current;
    await Promise.all([run('Sum up.'), run('Sum up.')]);
  });
  expect(getSummary).toHaveBeenCalledTimes(1);
  expect(onSummary).toHaveBeenCalledWith({ summary: 'They met.' });
  expect(result.current.isRunning).toBe(false);
});

test('nothing is paid if the screen closes during the balance check', async () => {
  jest.mocked(getSummary).mockClear();
  const { result, unmount } = renderHook(() => useSummaryGeneration('chat', jest.fn()));
  const generation = result.current.run('Sum up.');
  unmount();
  await generation;
  expect(getSummary).not.toHaveBeenCalled();
});
