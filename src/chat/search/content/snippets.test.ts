/*
 * Checks the text helpers of the chat search with tables of examples: shortening a message around
 * a match, cutting it into marked and plain pieces, and recognising a query that names the sticker
 * label. The helpers are called directly, and each row holds the arguments followed by the
 * expected result.
 */
import { buildChatSearchSnippet } from './buildChatSearchSnippet';
import { getChatSearchActionType } from './getChatSearchActionType';
import { splitHighlightedText } from './splitHighlightedText';

const ALPHABET = 'abcdefghijklmnopqrstuvwxyz';

// The dots count towards the limit: around "m", 3 + 6 + 3 units make 12. A text without a match
// comes back whole, even above the limit.
test.each([
  [ALPHABET, 'm', 12, '...jklmno...'],
  [ALPHABET, 'B', 12, 'abcdefghi...'],
  [ALPHABET, 'y', 12, '...rstuvwxyz'],
  [ALPHABET, 'cdefghijklmno', 8, 'cdefghij'],
  [ALPHABET, '?', 12, ALPHABET],
  ['今天我们去公园散步然后吃晚饭', '公园', 12, '...去公园...'],
  ['line one\nline two\r\nthree', 'two', 100, 'line one line two three'],
  // The two code units of an emoji must not be separated.
  ['😀😀😀😀😀x😀😀😀😀😀', 'x', 11, '...😀x😀...'],
])('shortens %j around %j to %i units', (text, query, units, line) => {
  expect(buildChatSearchSnippet(text, query, units)).toBe(line);
});

/**
 * Puts matches in angle brackets and a bar between pieces, so one string shows both the borders
 * and the flags.
 */
const highlight = (text: string, query: string) =>
  splitHighlightedText(text, query)
    .map((piece) => (piece.isMatch ? `<${piece.text}>` : piece.text))
    .join('|');

test.each([
  ['Hello hello', 'HELLO', '<Hello>| |<hello>'],
  ['aaa', 'aa', '<aa>|a'],
  ['plain', '', 'plain'],
  ['', 'x', ''],
  // "İ" becomes longer in lower case, but the highlighted range must still be correct.
  ['İİ Istanbul İ', 'istanbul', 'İİ |<Istanbul>| İ'],
  ['in İzmir', 'İZ', 'in |<İz>|mir'],
])('in %j, highlights %j', (text, query, marked) => {
  expect(highlight(text, query)).toBe(marked);
});

test.each([
  [' 表情 ', '[表情]', 'sticker'],
  ['表情包', '[表情]', undefined],
  ['STICKER', '[Sticker]', 'sticker'],
])('the query %j with the sticker label %j', (query, label, type) => {
  expect(getChatSearchActionType(query, label)).toBe(type);
});
