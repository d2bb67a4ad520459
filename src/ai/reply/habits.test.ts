import { withoutThinking } from '@/model/content/withoutThinking';
import { HABITS } from './habits';
import { readReply, readStory } from './readReply';
import { robustParseToArray } from './robustParseToArray';

test.each(Object.entries(HABITS))('knows the habit "%s"', async (_, { wrote, meant }) => {
  const said = typeof meant === 'string' ? [{ type: 'text', content: meant }] : meant;
  for (const written of [wrote].flat()) {
    const reply = await readReply(withoutThinking(written), { name: 'Noa' });
    expect([written, reply?.messages ?? []]).toEqual([written, said]);
  }
});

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
])('takes nothing else for a habit: %s', async (words) => {
  const reply = await readReply(words, { name: 'Noa' });
  expect(reply?.messages).toEqual([{ type: 'text', content: words }]);
  expect(readStory(words)).toBe(words);
});

const PIECES = Object.values(HABITS).filter(({ pattern }) => pattern.sticky);
const REPLIES = Object.values(HABITS).flatMap(({ wrote }) => wrote);

test.each(['', '[]', '[^]', '(?=[^])'])('comes to an end with any piece that reads /%s/', (odd) => {
  for (const piece of PIECES) {
    const replaced = jest.replaceProperty(piece, 'pattern', new RegExp(odd, 'y'));
    REPLIES.forEach(robustParseToArray);
    replaced.restore();
  }
  expect(PIECES.length).toBeGreaterThan(5);
});
