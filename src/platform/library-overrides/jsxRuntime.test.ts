/** @jest-environment node */
import type { ReactElement } from 'react';
import { Text, View } from 'react-native';
import { jsx } from './jsxRuntime';

const { renderToStaticMarkup } = require('react-dom/server') as {
  renderToStaticMarkup: (element: ReactElement) => string;
};

/**
 * Removes inline styles and the class names that start with `css-` or `r-`, so that the
 * expectations cover only the structure and the app's own classes.
 */
const renderToHtml = (element: unknown) =>
  renderToStaticMarkup(element as ReactElement)
    .replace(/ style="[^"]*"/g, '')
    .replace(/(css|r)-[\w-]+ ?/g, '');

const onPress = () => undefined;
/**
 * An array of strings and numbers still counts as plain text, so this becomes a `div` directly.
 */
const text = jsx(Text, { className: 'small', children: ['You have ', 3] });

// Strings must match the whole HTML, patterns only a part of it. In the nested case, the child is
// an element rather than plain text, so the outer `Text` does not take the `div` shortcut.
test.each([
  ['a view', jsx(View, { className: 'p-4', children: text }), /^<div class="view p-4"><div/],
  ['a view with a label', jsx(View, { role: 'group', accessibilityLabel: 'Noa' }), /="Noa"/],
  ['a text', text, '<div dir="auto" class="text small">You have 3</div>'],
  [
    'a text inside a text',
    jsx(Text, { children: text }),
    /<div dir="auto" class="text small">You have 3<\/div>/,
  ],
  [
    'a text that can be pressed',
    jsx(Text, { onPress, className: 'b', children: 'Go' }),
    /"b"|"b | b"/,
  ],
])('renders %s', (_, element, expected) => {
  expect(renderToHtml(element)).toEqual(
    typeof expected === 'string' ? expected : expect.stringMatching(expected),
  );
});
