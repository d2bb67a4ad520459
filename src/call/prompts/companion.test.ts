import type { Contact } from '@/model';
import { createRuleBasedModel } from '../../../backend/ai/companion/createRuleBasedModel';
import { choosePhrasebook } from '../../../backend/ai/companion/phrases';
import { splitSentences } from '../../../backend/ai/companion/sentences';
import { getCallSystemPrompt } from '.';
import { getCallOpeningPrompt } from './getCallOpeningPrompt';

const SILENCE_PROMPT = '(对方已经沉默了一段时间，你需要主动找个话题继续聊天。)';
const contact = { id: 'noa', name: 'Noa', aiPersona: 'You draw ferns. You live upstairs.' };

const ask = async (systemPrompt: string, words: string[], type?: string) => {
  const users = words.map((content) => ({ role: 'user' as const, content }));
  const messages = [{ role: 'system' as const, content: systemPrompt }, ...users];
  const result = await createRuleBasedModel().answer({ messages, type });
  return result.status === 'completed' ? result.completion : result.status;
};

const attempts = Array.from({ length: 40 });

it.each([
  ['en', '英語', 'We moved to Oslo.', /^[A-Za-z]/],
  ['zh-TW', '繁體中文', '我們搬家了。', /[一-鿿]/],
  ['ja', '日語', '引っ越したよ。', /[぀-ヿ]/],
  ['ko', '韓語', '우리 이사했어.', /[가-힯]/],
  ['ind', '印尼語', 'Kami pindah rumah.', /^[A-Za-z]/],
])(
  'the local backend answers calls without a model, in the language %s',
  async (languageCode, name, words, script) => {
    const role: Partial<Contact> = { ...contact, languageCode };
    const reminder = `再次提醒，必須使用${name}回覆`;
    const prompt = getCallSystemPrompt({ contact: role, profile: { name: 'Lin' } });
    const phrases = choosePhrasebook([name], '');
    for (const _ of attempts) {
      const answer = await ask(prompt, ['[貼圖] Wave', reminder, words]);
      expect(answer).toMatch(script);
      expect(answer).not.toMatch(/提醒|Wave|[[({|]/);
      expect(splitSentences(answer).length).toBeLessThanOrEqual(2);
    }
    expect(phrases.afterSilence).toContain(await ask(prompt, [words, SILENCE_PROMPT]));
    const opening = getCallOpeningPrompt({ contact: role });
    expect(phrases.pickingUp).toContain(await ask(opening, ['Lin: Hi'], 'call_opening'));
  },
);

it('the local backend answers questions about the role', async () => {
  const prompt = getCallSystemPrompt({ contact: { ...contact, languageCode: 'en' } });
  expect(await ask(prompt, ['where do you live'])).toMatch(/I live upstairs/);
  const user = { ...contact, aiPersona: '', myPersona: 'You live at sea.', languageCode: 'en' };
  expect(await ask(getCallSystemPrompt({ contact: user }), ['where do you live'])).not.toMatch(
    /sea/,
  );
});
