import {
  deleteWholeMention,
  extractRoleMentions,
  findMentionAtEnd,
  parseRoleMentions,
} from './roleMentions';

const NAMES = ['Ann', ' Anna ', '', 'J.R. (jr)', '所有人'];

test.each([
  ['@Anna hi', ['@Anna', ' hi']],
  ['hi@Ann\nthere @Anna', ['hi', '@Ann', '\nthere ', '@Anna']],
  ['@Anna, @Annabel and @ann', ['@Anna, @Annabel and @ann']],
  ['@J.R. (jr) not @JxR. (jr)', ['@J.R. (jr)', ' not @JxR. (jr)']],
  ['@@Ann', ['@', '@Ann']],
  ['', ['']],
])('splits %j at its mentions', (text, parts) =>
  expect(parseRoleMentions(text, NAMES).map((part) => part.text)).toEqual(parts),
);

test('extracts each mentioned name once, in the order of the text', () =>
  expect(extractRoleMentions('@所有人 @Anna @Ann @Anna ', NAMES)).toEqual([
    '所有人',
    'Anna',
    'Ann',
  ]));

test.each([
  ['hi @Anna', 3, '@Anna'],
  ['hi @Anna ', 3, '@Anna '],
  ['hi @Anna  ', undefined, undefined],
  ['hi @Anna!', undefined, undefined],
  ['', undefined, undefined],
])('finds the mention at the end of %j at index %s', (text, start, mentionText) => {
  const mention = findMentionAtEnd(text, NAMES);
  expect([mention?.start, mention?.text]).toEqual([start, mentionText]);
});

test.each([
  ['hi @Anna ', 'hi @Anna', { text: 'hi ', cursor: 3 }],
  ['@Ann\nyes', '@An\nyes', { text: '\nyes', cursor: 0 }],
  ['@Ann, yes', '@An, yes', null],
  ['hi @Anna', 'hi @Ana', null],
  ['hi there', 'hi ther', null],
  ['hi @Anna', 'hi ', null],
  ['@Ann ', '@Ann x', null],
])('an edit from %j to %j deletes the whole mention, or nothing more', (before, after, result) =>
  expect(deleteWholeMention(before, after, NAMES)).toEqual(result),
);
