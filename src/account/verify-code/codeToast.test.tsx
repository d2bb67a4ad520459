import { act, renderHook } from '@testing-library/react-native';
import { AxiosError, AxiosHeaders } from 'axios';
import type { ApiFailure } from '@/core/api';
import { toRejection } from '@/core/api/rejection';
import { useToaster } from '@/platform/toast';
import { useCodeEntry } from './useCodeEntry';

jest.unmock('@backpackapp-io/react-native-toast/lib/commonjs/headless');
jest.mock('expo-router', () => ({}));

const config = { headers: new AxiosHeaders() };
const answer = { status: 400, data: { toast: 'Wrong' }, statusText: '', headers: {}, config };

/** The user reads of the refusal before the caller hears of it. */
async function refuse(): Promise<boolean> {
  throw toRejection(new AxiosError('failed', '', config, {}, answer) as ApiFailure);
}

test('why a code was refused stays long enough to be read, each time', async () => {
  jest.useFakeTimers();
  const { result } = renderHook(() => ({ entry: useCodeEntry(6, refuse), ...useToaster() }));
  const shown = () => result.current.toasts.filter((it) => it.visible).map((it) => it.message);
  // The second try comes while the first message is on its way out, the third long after.
  for (const pause of [1500, 10_000, 0]) {
    await act(async () => result.current.entry.change('123456'));
    await act(async () => jest.advanceTimersByTime(3000));
    expect(shown()).toEqual(['Wrong']);
    await act(async () => jest.advanceTimersByTime(pause));
  }
  jest.useRealTimers();
});
