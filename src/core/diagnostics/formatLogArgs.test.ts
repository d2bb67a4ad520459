import { formatLogArgs } from './formatLogArgs';

const child = { n: 1n };
const self: Record<string, unknown> = { name: 'a' };
self.self = self;

it.each<[string, unknown[], string]>([
  [
    'plain values',
    ['a', 1, null, undefined, true, 7n, Symbol('s')],
    'a 1 null undefined true 7n Symbol(s)',
  ],
  ['functions', [function run() {}, () => {}], '[Function run] [Function anonymous]'],
  [
    'dates',
    [new Date(0), { at: new Date(0) }],
    '1970-01-01T00:00:00.000Z {\n  "at": "1970-01-01T00:00:00.000Z"\n}',
  ],
  ['circular references', [self], '{\n  "name": "a",\n  "self": "[Circular]"\n}'],
  [
    'repeated objects',
    [{ a: child, b: child }],
    '{\n  "a": {\n    "n": "1n"\n  },\n  "b": "[Circular]"\n}',
  ],
  [
    'maps',
    [new Map([['k', 1]])],
    '{\n  "type": "Map",\n  "entries": [\n    [\n      "k",\n      1\n    ]\n  ]\n}',
  ],
  [
    'objects that JSON cannot represent',
    [
      new Set([1n]),
      {
        get bad() {
          throw new Error('no');
        },
      },
    ],
    '[object Set] [object Object]',
  ],
  ['no arguments', [], ''],
])('formats %s', (_, args, text) => {
  expect(formatLogArgs(args)).toBe(text);
});

it('formats an object again for each argument', () => {
  const one = formatLogArgs([child]);
  expect(formatLogArgs([child, child])).toBe(`${one} ${one}`);
});
