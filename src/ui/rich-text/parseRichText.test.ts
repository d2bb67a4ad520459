import { parseRichText, toPlainText } from './parseRichText';

const describeParts = (content: string) =>
  parseRichText(content).map((run) => `${run.type}:${run.text}`);

test.each([
  [
    "see **this** {{red:now}} <a href='https://a.example' target='_blank'>there</a>",
    ['text:see ', 'bold:this', 'text: ', 'colour:now', 'text: ', 'link:there'],
  ],
  ['**a****b**', ['bold:a', 'bold:b']],
  ['**a*b**', ['text:**a*b**']],
  ['<a href="https://a.example">there</a>', ['text:<a href="https://a.example">there</a>']],
  ['', []],
])('parses %s', (content, runs) => {
  expect(describeParts(content)).toEqual(runs);
});

test('`toPlainText` removes the formatting', () => {
  expect(toPlainText("**So** <a href='https://a.example'>there</a>, 2 * 3 * 4")).toBe(
    'So there, 2 * 3 * 4',
  );
});
