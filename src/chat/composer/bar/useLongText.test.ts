import { act, renderHook } from '@testing-library/react-native';
import type { LayoutChangeEvent } from 'react-native';
import { getFieldHeight } from '../field/fieldHeight';
import { useLongText } from './useLongText';

let mockScale = 1;
jest.mock('@/ui/theme/textScale', () => ({ getTextScale: () => mockScale }));

test.each([1, 1.3, 2])(
  'the longer lines of a long text do not make it a short one again, in letters %d times as large',
  (scale) => {
    mockScale = scale;
    const { result } = renderHook(useLongText);
    const isLongWith = (lines: number) => {
      const height = 22 + lines * 21 * scale;
      act(() =>
        result.current.measure({ nativeEvent: { layout: { height } } } as LayoutChangeEvent),
      );
      return result.current.isLong;
    };
    expect([1, 2, 3, 2, 5, 2, 1, 2].map(isLongWith)).toEqual([
      false,
      false,
      true,
      true,
      true,
      true,
      false,
      false,
    ]);
  },
);

test.each([
  [1, 5],
  [1.3, 3],
  [2, 3],
])('in letters %d times as large the field shows %d whole lines', (scale, lines) => {
  mockScale = scale;
  expect(getFieldHeight(5)).toBeCloseTo(22 + lines * 21 * scale);
});
