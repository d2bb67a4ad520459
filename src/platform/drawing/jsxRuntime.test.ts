/** @jest-environment node */
import type { ReactElement } from 'react';
import { Text, View } from 'react-native';
import { jsx } from './jsxRuntime';

const { renderToStaticMarkup } = require('react-dom/server') as {
  renderToStaticMarkup: (element: ReactElement) => string;
};

const draw = (element: unknown) =>
  renderToStaticMarkup(element as ReactElement)
    .replace(/ style="[^"]*"/g, '')
    .replace(/(css|r)-[\w-]+ ?/g, '');

const press = () => undefined;
const said = jsx(Text, { className: 'small', children: ['You have ', 3] });

test.each([
  ['a view', jsx(View, { className: 'p-4', children: said }), /^<div class="view p-4"><div/],
  ['one that names a group', jsx(View, { role: 'group', accessibilityLabel: 'Noa' }), /="Noa"/],
  ['a text', said, '<div dir="auto" class="text small">You have 3</div>'],
  [
    'a text in another one',
    jsx(Text, { children: said }),
    /<div dir="auto" class="text small">You have 3<\/div>/,
  ],
  [
    'what can be pressed',
    jsx(Text, { onPress: press, className: 'b', children: 'Go' }),
    /"b"|"b | b"/,
  ],
])('%s', (_, element, expected) => {
  expect(draw(element)).toEqual(
    typeof expected === 'string' ? expected : expect.stringMatching(expected),
  );
});
