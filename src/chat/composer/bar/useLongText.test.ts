import { act, renderHook } from '@testing-library/react-native';
import type { LayoutChangeEvent } from 'react-native';
import { useLongText } from './useLongText';

test('the longer lines of a long text do not make it a short one again', () => {
  const { result } = renderHook(useLongText);
  const isLongAt = (height: number) => {
    act(() => result.current.measure({ nativeEvent: { layout: { height } } } as LayoutChangeEvent));
    return result.current.isLong;
  };
  expect([44, 64, 85, 64, 127, 64, 44, 64].map(isLongAt)).toEqual([
    false,
    false,
    true,
    true,
    true,
    true,
    false,
    false,
  ]);
});
