import { buildContextSection } from '@/ai/prompt/chat/contextSection';
import en from '@/locales/en.json';
import id from '@/locales/id.json';
import ja from '@/locales/ja.json';
import ko from '@/locales/ko.json';
import zh_tw from '@/locales/zh_tw.json';
import type { Contact } from '@/model';
import type { ChatMessage } from '../chatJob';
import { createCompanion } from './answer';
import { readPrompt } from './readPrompt';

const locales = { en, zh_tw, ja, ko, id };
const BUBBLE_EVENT =
  '补充事件：用户刚刚更换了聊天气泡样式，新气泡信息如下——{{parts}}。请围绕对方更换气泡这一事件自然点评回应一下。';

const role = {
  name: 'Noa',
  aiPersona: 'You draw ferns. You live above a bicycle shop.',
  commonExpressions: 'Mm, go on; No hurry!',
};

function ask(words: string[], { language = '英語', contact = role as Partial<Contact> } = {}) {
  const context = { contact, memories: '', userMoments: '', roleMoments: '', isAsyncTurn: true };
  const messages: ChatMessage[] = [
    { role: 'system', content: `# 任务：扮演 Noa 生成回复\n${buildContextSection(context)}` },
    ...words.map((content) => ({ role: 'user' as const, content })),
    { role: 'user', content: `[系统指令：必须全程使用${language}回复。]` },
  ];
  return { messages, cid: 'chat' };
}

async function reply(companion: ReturnType<typeof createCompanion>, job: ReturnType<typeof ask>) {
  const result = await companion.answer(job);
  const actions = JSON.parse('completion' in result ? result.completion : '');
  return (actions as { content: string }[]).map(({ content }) => content).join(' ');
}

const manyTimes = Array.from({ length: 40 });

it.each([
  [['One', 'Two', 'Three'], /one, two, three/i],
  [['We moved to Oslo.', 'Where do you live?'], /moved to Oslo.*bicycle shop/i],
  [['What do you do for a living?', 'And where do you live?'], /ferns.*bicycle shop/i],
])('speaks to everything that is new: %j', async (words, expected) => {
  for (const _ of manyTimes) expect(await reply(createCompanion(), ask(words))).toMatch(expected);
});

it('speaks in as many bubbles as the user wants, and says no less', async () => {
  const job = ask(['We moved to Oslo.', 'What do you do for a living?', 'Where do you live?']);
  job.messages[0]!.content += '\n- messages 数组包含 1 到 2 条消息。';
  for (const _ of manyTimes) {
    const result = await createCompanion().answer(job);
    const actions = JSON.parse('completion' in result ? result.completion : '') as object[];
    expect(actions).toEqual([{ type: 'text', content: expect.stringMatching(/Oslo.*bicycle/i) }]);
  }
});

it.each([
  ['英語', 'One'],
  ['英語', 'Where do you live?'],
  ['韓語', '미안해'],
  ['日語', 'ごめんね'],
  ['印尼語', 'maaf ya'],
  ['繁體中文', '對不起'],
])('never says the same twice in a row, in %s to "%s"', async (language, words) => {
  const companion = createCompanion();
  let last = '';
  for (const _ of manyTimes) {
    // The app has not taken in the last reply when it asks again.
    const next = await reply(companion, ask([words], { language }));
    expect(next).not.toBe(last);
    last = next;
  }
});

it('says no sentence twice when messages come quickly, nor posts a moment twice', async () => {
  for (const _ of manyTimes) {
    const companion = createCompanion();
    const words = ['I had lunch with Tom', 'then we had coffee', 'and cake'];
    const said: string[] = [];
    for (const count of [1, 2, 3]) said.push(await reply(companion, ask(words.slice(0, count))));
    const sentences = said.join(' ').split(/(?<=[.?!]) /);
    expect(new Set(sentences).size).toBe(sentences.length);
  }

  const companion = createCompanion();
  const posts = [];
  for (const _ of [1, 2]) {
    const job = ask(['Post something']);
    job.messages[0]!.content += '\n生成回复数据';
    const result = await companion.answer(job);
    posts.push(JSON.parse('completion' in result ? result.completion : '').thoughts[0]);
  }
  expect(posts[0].post_content).not.toBe(posts[1].post_content);
});

it('goes by the last message alone, so that a failure does not repeat itself', async () => {
  const job = (...words: string[]) => createCompanion().answer(ask(words));
  expect(await job('Hi', 'failing answer')).toMatchObject({ status: 'failed' });
  for (const _ of manyTimes) {
    const said = await reply(
      createCompanion(),
      ask(['failing answer', 'empty answer', 'It rains.']),
    );
    expect(said).not.toMatch(/^$|answer/);
  }
});

it.each([
  ['en', '英語', /bubbles|different/],
  ['zh_tw', '繁體中文', /氣泡|不一樣/],
  ['ja', '日語', /吹き出し|雰囲気/],
  ['ko', '韓語', /말풍선|분위기/],
  ['id', '印尼語', /Gelembung|beda/],
])('remarks on new bubbles, told in %s, in %s', async (interfaceLanguage, language, expected) => {
  const texts = locales[interfaceLanguage as keyof typeof locales];
  const content = texts[BUBBLE_EVENT].replace('{{parts}}', 'Clear sky');
  for (const words of ['One', 'nudge me']) {
    const job = ask([words], { language });
    job.messages.splice(1, 0, { role: 'system', content });
    expect(await reply(createCompanion(), job)).toMatch(expected);
  }
  expect(await reply(createCompanion(), ask(['One'], { language }))).not.toMatch(expected);
});

it.each(['Post something, will you?', '發個動態吧'])(
  'posts a moment when asked: %s',
  async (words) => {
    const job = ask([words]);
    job.messages[0]!.content += '\n生成回复数据';
    const result = await createCompanion().answer(job);
    const { thoughts } = JSON.parse('completion' in result ? result.completion : '');
    expect(thoughts).toContainEqual({
      type: 'wx_post_draft',
      post_content: expect.stringMatching(/./),
      share_worthy: 8,
    });
  },
);

it('sums up what was said, and not what was sent beside it', async () => {
  const content =
    'assistant: （紅包，名稱：Glad we met，金額：66 Pirra）\nuser: My cat is called Pixel';
  const messages: ChatMessage[] = [
    { role: 'system', content: 'Write a summary.' },
    { role: 'user', content },
  ];
  expect(await createCompanion().answer({ type: 'summary', messages })).toEqual({
    status: 'completed',
    completion: 'They talked about this: My cat is called Pixel',
  });
});

it('describes a role for its groups, in no more than its author has written', async () => {
  const fields = `角色：Noa\n角色設定：${role.aiPersona}\n說話風格：Quiet.\n口頭禪：No hurry!; Mm`;
  const messages: ChatMessage[] = [{ role: 'user', content: `Make a card.\n\n${fields}` }];
  expect(await createCompanion().answer({ type: 'character_card_free', messages })).toEqual({
    status: 'completed',
    completion: 'Noa. You draw ferns. Quiet. 常說「No hurry!」。',
  });
});

it("takes only the role's own words for what it says", () => {
  const { habits, facts } = readPrompt(ask(['Hi']));
  expect(habits).toEqual(['Mm, go on.', 'No hurry!']);
  expect(facts).toEqual(['I draw ferns.', 'I live above a bicycle shop.']);
  const bare = { ...role, commonExpressions: '' };
  expect(readPrompt(ask(['Hi'], { contact: bare }))).toMatchObject({ habits: [], facts });
});
