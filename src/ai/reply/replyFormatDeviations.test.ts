import { removeThinking } from '@/model/content/removeThinking';
import { REPAIRABLE_REPLY_FORMAT_ERRORS } from './replyFormatDeviations';
import { extractStoryModeReplyText } from './extractStoryModeReplyText';
import { parseModelReply } from './parseModelReply';
import { robustParseToArray } from './robustParseToArray';

test.each(Object.entries(REPAIRABLE_REPLY_FORMAT_ERRORS))(
  'reads replies with the deviation "%s"',
  async (_, { examples, expected: expectedReply }) => {
    const expected =
      typeof expectedReply === 'string'
        ? [{ type: 'text', content: expectedReply }]
        : expectedReply;
    for (const written of [examples].flat()) {
      const reply = await parseModelReply(removeThinking(written), { name: 'Noa' });
      expect([written, reply?.messages ?? []]).toEqual([written, expected]);
    }
  },
);

test.each([
  'We are #1 # here',
  '#tag me [a](b) [c](https: d)',
  'null and void',
  'null 是什么？',
  'It says: null',
  '[""] he says',
  'so [""x""] it is',
  'so ［x］ it is',
  'I & you; <3 > 2',
  'Mika: hi',
  'You again? [{smiles}]',
  '看 (对方拍了拍你) 呢',
  '(你撤回了什么呀)',
  '(你发送的照片我看到了)\n哈哈',
  '[当前时间] 好',
  String.raw`so [\"x\"] it is`,
  String.raw`[\a] he says`,
  String.raw`C:\new`,
  'The user | assistant </3',
  'git commit -m <message> </3',
  'Write <div class="x">so</div>, or <b></b>, in a List<string>',
  'My type: "texting"',
])('keeps text that only looks like a deviation: %s', async (text) => {
  const reply = await parseModelReply(text, { name: 'Noa' });
  expect(reply?.messages).toEqual([{ type: 'text', content: text }]);
  expect(extractStoryModeReplyText(text)).toBe(text);
});

const PARSER_PATTERNS = Object.values(REPAIRABLE_REPLY_FORMAT_ERRORS).filter(
  ({ pattern }) => pattern.sticky,
);
const EXAMPLES = Object.values(REPAIRABLE_REPLY_FORMAT_ERRORS).flatMap(({ examples }) => examples);

test.each(['', '[]', '[^]', '(?=[^])'])('the parser ends even if a pattern matches /%s/', (odd) => {
  for (const entry of PARSER_PATTERNS) {
    const replaced = jest.replaceProperty(entry, 'pattern', new RegExp(odd, 'y'));
    EXAMPLES.forEach(robustParseToArray);
    replaced.restore();
  }
  expect(PARSER_PATTERNS.length).toBeGreaterThan(5);
});
