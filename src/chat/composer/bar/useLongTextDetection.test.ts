import { act, renderHook } from '@testing-library/react-native';
import type { LayoutChangeEvent } from 'react-native';
import { getTextFieldHeight } from '../field/fieldHeight';
import { useLongTextDetection } from './useLongTextDetection';

let mockScale = 1;
jest.mock('@/ui/theme/textScale', () => ({ getTextScale: () => mockScale }));

test.each([1, 1.3, 2])(
  'a long text stays long until it has one line again, at text scale %d',
  (scale) => {
    mockScale = scale;
    const { result } = renderHook(useLongTextDetection);
    const isLongWith = (lines: number) => {
      const height = 22 + lines * 21 * scale;
      act(() =>
        result.current.onFieldLayout({ nativeEvent: { layout: { height } } } as LayoutChangeEvent),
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
])('at text scale %d, the field shows %d whole lines', (scale, lines) => {
  mockScale = scale;
  expect(getTextFieldHeight(5)).toBeCloseTo(22 + lines * 21 * scale);
});
