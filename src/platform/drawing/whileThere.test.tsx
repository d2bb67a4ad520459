import { renderHook } from '@testing-library/react-native';
import { useUnmountAwareTimeout } from './whileThere';

it('does nothing for a list that has gone, whenever it was asked', () => {
  jest.useFakeTimers();
  const { result, unmount } = renderHook(useUnmountAwareTimeout);
  const act = jest.fn();
  result.current.setTimeout(() => act('while it was there'));
  jest.runAllTimers();
  result.current.setTimeout(() => act('just before it went'));
  unmount();
  result.current.setTimeout(() => act('after that'));
  jest.runAllTimers();
  expect(act.mock.calls).toEqual([['while it was there']]);
  jest.useRealTimers();
});
