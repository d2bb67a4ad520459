import { fireEvent, render, screen } from '@testing-library/react-native';
import { copyText } from '@/platform/clipboard';
import { LogItem } from './LogItem';

jest.mock('@/platform/clipboard', () => ({ copyText: jest.fn(async () => undefined) }));

const show = (...args: unknown[]) => render(<LogItem level="warning" timestamp={0} args={args} />);

const failing = Object.defineProperty({ fine: 1 }, 'broken', {
  enumerable: true,
  get: () => {
    throw new TypeError('no');
  },
});

it.each<[string, unknown]>([
  ['null', null],
  ['undefined', undefined],
  ['"say "hi""', 'say "hi"'],
  ['5n', 5n],
  ['Symbol(s)', Symbol('s')],
  ['[Function anonymous]', () => 1],
  ['1970-01-01T00:00:00.000Z', new Date(0)],
  ['Invalid Date', new Date(NaN)],
  ['[RangeError] far', new RangeError('far')],
  ['▶ Array(0) [  ]', []],
  ['▶ Array(5) [ 1, 2, 3, ... ]', [1, 2, 3, 4, 5]],
  ['▶ Object { a: 1, b: ..., c: [Error] x }', { a: 1, b: {}, c: new Error('x') }],
  ['▶ Object { fine: 1, broken: [TypeError] no }', failing],
  [
    '▶ Map(2) { k: "v", [object Object]: ... }',
    new Map<unknown, unknown>([
      ['k', 'v'],
      [{}, []],
    ]),
  ],
  ['▶ Map(1) { Object: 1 }', new Map([[Object.create(null), 1]])],
  ['▶ Set(4) [ 1, 2, 3, ... ]', new Set([1, 2, 3, 4])],
])('shows %s', (text, value) => {
  show(value);
  expect(screen.getByText(text)).toBeTruthy();
});

it('unfolds a value on press, and marks circular references', () => {
  const shared = { deep: true };
  const circle: Record<string, unknown> = { left: shared, right: shared };
  circle.self = circle;
  show(circle);
  fireEvent.press(screen.getByText(/^▶ Object/));
  expect(screen.getByText('self: [ Circular ]')).toBeTruthy();
  fireEvent.press(screen.getByText(/^▶ right/));
  expect(screen.getByText('deep: true')).toBeTruthy();
  fireEvent.press(screen.getByText(/^▼ Object/));
  expect(screen.queryByText('deep: true')).toBeNull();
});

it('copies the whole entry on a long press, also on a collection', () => {
  show('Tried', { times: 2 });
  fireEvent(screen.getByText(/^▶ Object/), 'longPress');
  expect(copyText).toHaveBeenCalledWith('Tried {\n  "times": 2\n}');
});
