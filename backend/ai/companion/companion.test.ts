import {
  buildUnblockDecisionContext,
  getUnblockDecisionPrompt,
} from '@/ai/pipeline/blocking/unblockPrompt';
import { buildRoleAndUserSection } from '@/ai/prompt/chat/contextSection';
import en from '@/locales/en.json';
import id from '@/locales/id.json';
import ja from '@/locales/ja.json';
import ko from '@/locales/ko.json';
import zh_tw from '@/locales/zh_tw.json';
import type { Contact } from '@/model';
import type { Locale } from '../../http/texts';
import type { PromptMessage } from '../chatJob';
import { createRuleBasedModel } from './createRuleBasedModel';
import { phrasebooks } from './phrases';
import { parsePrompt } from './parsePrompt';

jest.mock('expo-localization', () => ({}));

const locales = { en, zh_tw, ja, ko, id };
const BUBBLE_EVENT =
  '补充事件：用户刚刚更换了聊天气泡样式，新气泡信息如下——{{parts}}。请围绕对方更换气泡这一事件自然点评回应一下。';
const RECALL_EVENT =
  '补充事件：用户刚刚撤回了自己发送的一条消息。你没有看到内容，只知道有一条消息被撤回了。请围绕“你不知道内容，但注意到了对方的撤回”这件事自然地回应。';

const role = {
  name: 'Noa',
  aiPersona: 'You draw ferns. You live above a bicycle shop.',
  commonExpressions: 'Mm, go on; No hurry!',
};

interface Chat {
  language?: string;
  contact?: Partial<Contact>;
  memories?: string;
  history?: PromptMessage[];
}

function createJob(text: string[], chat: Chat = {}) {
  const {
    language = '英語',
    contact = role as Partial<Contact>,
    memories = '',
    history = [],
  } = chat;
  const context = {
    ...{ contact, memories, userMoments: '', roleMoments: '', isAsyncTurn: true },
    profile: { name: 'Robin', gender: 'female' as const },
  };
  const messages: PromptMessage[] = [
    { role: 'system', content: `# 任务：扮演 Noa 生成回复\n${buildRoleAndUserSection(context)}` },
    ...history,
    ...text.map((content) => ({ role: 'user' as const, content })),
    { role: 'user', content: `[系统指令：必须全程使用${language}回复。]` },
  ];
  return { messages, cid: 'chat' };
}

async function getReply(
  companion: ReturnType<typeof createRuleBasedModel>,
  job: ReturnType<typeof createJob>,
) {
  const result = await companion.answer(job);
  const actions = JSON.parse('completion' in result ? result.completion : '');
  return (actions as { content: string }[]).map(({ content }) => content).join(' ');
}

const repetitions = Array.from({ length: 40 });

it.each([
  [['One', 'Two', 'Three'], /one, two, three/i],
  [['We painted it green.', 'Where do you live?'], /painted it green.*bicycle shop/i],
  [['What do you do for a living?', 'And where do you live?'], /ferns.*bicycle shop/i],
  [['Haha, he says hi! Where do you live?'], /bicycle shop/i],
])('answers all new messages: %j', async (text, expected) => {
  for (const _ of repetitions)
    expect(await getReply(createRuleBasedModel(), createJob(text))).toMatch(expected);
});

it.each([
  ['She was born in Kyoto and has a dog.', 'I was born in Kyoto and have a dog.'],
  ['He studies law, and he never misses a train.', 'I study law, and I never miss a train.'],
  ['She watches the sea and keeps every letter.', 'I watch the sea and keep every letter.'],
  ['He goes home to cats and dogs.', 'I go home to cats and dogs.'],
  ['You tease me, and I like it.', 'I tease you, and you like it.'],
  ['He secretly loves me.', 'I secretly love you.'],
  ['My best friend, 28, works in IT', 'I am your best friend, 28, work in IT'],
  ['My sister is a judge.', 'My sister is a judge.'],
  ["She's your neighbour and doesn't sleep.", "I am your neighbour and don't sleep."],
  ["You're a pilot, and you've seen it all.", 'I am a pilot, and I have seen it all.'],
  ['Her father taught her to cook.', 'my father taught me to cook.'],
  ['She misses her brother and writes to him.', 'I miss my brother and write to him.'],
  ['Hates mornings.', 'I hate mornings.'],
  ['Spanish teacher, 31, patient.', 'I am a Spanish teacher, 31, patient.'],
  ['她是你的學姊，會彈吉他。', '我是你的學姊，會彈吉他。', 'zh-TW'],
  ['Dia kakak kelasmu.', 'aku kakak kelasmu.', 'id'],
  ['他對其他人很冷淡，只對我好。', '我對其他人很冷淡，只對你好。', 'zh-TW'],
  ['あなたは私の幼なじみ。', '私は君の幼なじみ。', 'ja'],
  ['그는 내 상사이다.', '나는 네 상사야.', 'ko'],
  ['Kamu adalah pacarku.', 'aku adalah pacarmu.', 'id'],
])('converts the persona to the first person: %s', (written, said, locale = 'en') => {
  expect(phrasebooks[locale as Locale].toFirstPerson(written)).toBe(said);
});

it.each([
  ['英語', "what's 12 + 30?", '42'],
  ['英語', 'what day is it today?', 'Friday, January 31'],
  ['英語', "what's your cat's name?", 'Pascal.'],
  ['英語', 'how old are you?', /24/],
  ['英語', 'do you have kids?', /two daughters/],
  ['英語', 'do you have a brother?', /Mr\. Lee is my brother/],
  ['簡體中文', '你有孩子吗？', /^[^個這麼說還沒聽]+$/],
  ['繁體中文', '1加1等於多少？', '2'],
  ['日語', '今日は何曜日？', '1月31日金曜日'],
  ['韓語', '3 곱하기 4는?', '12'],
  ['印尼語', '5 x 6 berapa?', '30'],
])('gives an exact answer, in %s, to "%s"', async (language, question, expected) => {
  const aiPersona =
    'Noa is a 24 year old baker. She has a cat called Pascal. She has two daughters. Mr. Lee is her brother.';
  const job = createJob([question], { language, contact: { ...role, aiPersona } });
  job.messages.at(-1)!.content += '\n[当前时间：2025-01-31 10:00:00]';
  for (const _ of repetitions) {
    const said = await getReply(createRuleBasedModel(), job);
    if (typeof expected === 'string') expect(said).toBe(expected);
    else expect(said).toMatch(expected);
  }
});

it('remembers messages that the prompt no longer contains', async () => {
  const companion = createRuleBasedModel();
  await getReply(companion, createJob(['My name is Bobby']));
  await getReply(companion, createJob(['I want to go to Rome next summer']));
  for (const _ of repetitions.slice(0, 20)) await getReply(companion, createJob(['It rains.']));
  expect(await getReply(companion, createJob(["What's my name?"]))).toContain('Bobby');
  expect(await getReply(companion, createJob(['Where am I going next summer?']))).toContain('Rome');
  const history: PromptMessage[] = [
    { role: 'user', content: 'Is it far?' },
    { role: 'assistant', content: 'Mm' },
  ];
  expect(await getReply(companion, createJob(['What did I just say?'], { history }))).toContain(
    'Is it far',
  );
});

it('never repeats sentences that are not about the user', async () => {
  for (const text of ['Say it', 'That sounds right', "I can't believe you answered"]) {
    for (const _ of repetitions) {
      expect(await getReply(createRuleBasedModel(), createJob([text]))).not.toMatch(
        /say it|sounds|answered/i,
      );
    }
  }
});

it('reacts to a recalled message that it had already answered', async () => {
  const history: PromptMessage[] = [
    { role: 'system', content: RECALL_EVENT },
    { role: 'user', content: '(对方撤回了一条消息，你在撤回前已经看到了内容：I like you)' },
    { role: 'assistant', content: 'Oh!' },
  ];
  const reactions = phrasebooks.en.forRecall.map((line) => line.split(' | ')[0]!);
  for (const _ of repetitions) {
    const said = await getReply(createRuleBasedModel(), createJob([], { history }));
    expect(reactions.some((reaction) => said.includes(reaction))).toBe(true);
  }
});

it('joins its sentences if the user wants fewer bubbles', async () => {
  const job = createJob([
    'We painted it green.',
    'What do you do for a living?',
    'Where do you live?',
  ]);
  job.messages[0]!.content += '\n- messages 数组包含 1 到 2 条消息。';
  for (const _ of repetitions) {
    const result = await createRuleBasedModel().answer(job);
    const actions = JSON.parse('completion' in result ? result.completion : '') as object[];
    expect(actions).toEqual([{ type: 'text', content: expect.stringMatching(/green.*bicycle/i) }]);
  }
});

it.each([
  ['英語', 'One'],
  ['英語', 'Where do you live?'],
  ['韓語', '미안해'],
  ['日語', 'ごめんね'],
  ['印尼語', 'maaf ya'],
  ['繁體中文', '對不起'],
])('never gives the same answer twice in a row, in %s to "%s"', async (language, text) => {
  const companion = createRuleBasedModel();
  let last = '';
  for (const _ of repetitions) {
    // Each prompt only contains the user's text, so the companion must remember its last reply
    // itself.
    const next = await getReply(companion, createJob([text], { language }));
    expect(next).not.toBe(last);
    last = next;
  }
});

it('repeats neither sentences after quick messages nor moments', async () => {
  for (const _ of repetitions) {
    const companion = createRuleBasedModel();
    const text = ['I had lunch with Tom', 'then we had coffee', 'and cake'];
    const said: string[] = [];
    for (const count of [1, 2, 3])
      said.push(await getReply(companion, createJob(text.slice(0, count))));
    const sentences = said.join(' ').split(/(?<=[.?!]) /);
    expect(new Set(sentences).size).toBe(sentences.length);
  }

  for (const _ of repetitions) {
    const companion = createRuleBasedModel();
    await getReply(companion, createJob(['We painted it green.']));
    expect(await getReply(companion, createJob(['We painted it green.', 'Haha']))).not.toMatch(
      /green/,
    );
  }

  const companion = createRuleBasedModel();
  const posts = [];
  for (const _ of [1, 2]) {
    const job = createJob(['Post something']);
    job.messages[0]!.content += '\n生成回复数据';
    const result = await companion.answer(job);
    posts.push(JSON.parse('completion' in result ? result.completion : '').thoughts[0]);
  }
  expect(posts[0].post_content).not.toBe(posts[1].post_content);
});

it('only the last message can trigger a failure, so that a retry succeeds', async () => {
  const job = (...text: string[]) => createRuleBasedModel().answer(createJob(text));
  expect(await job('Hi', 'failing answer')).toMatchObject({ status: 'failed' });
  for (const _ of repetitions) {
    const said = await getReply(
      createRuleBasedModel(),
      createJob(['failing answer', 'empty answer', 'It rains.']),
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
])(
  'comments on a new bubble style, with the app in %s and the role in %s',
  async (interfaceLanguage, language, expected) => {
    const texts = locales[interfaceLanguage as keyof typeof locales];
    const content = texts[BUBBLE_EVENT].replace('{{parts}}', 'Clear sky');
    for (const text of ['One', 'nudge me']) {
      const job = createJob([text], { language });
      job.messages.splice(1, 0, { role: 'system', content });
      expect(await getReply(createRuleBasedModel(), job)).toMatch(expected);
    }
    expect(await getReply(createRuleBasedModel(), createJob(['One'], { language }))).not.toMatch(
      expected,
    );
  },
);

it.each(['Post something, will you?', '發個動態吧'])(
  'posts a moment when asked: %s',
  async (text) => {
    const job = createJob([text]);
    job.messages[0]!.content += '\n生成回复数据';
    const result = await createRuleBasedModel().answer(job);
    const { thoughts } = JSON.parse('completion' in result ? result.completion : '');
    expect(thoughts).toContainEqual({
      type: 'wx_post_draft',
      post_content: expect.stringMatching(/./),
      share_worthy: 8,
    });
  },
);

it('summaries contain messages, but no red packets', async () => {
  const content =
    'assistant: （紅包，名稱：Glad we met，金額：66 Pirra）\nuser: My cat is called Pixel';
  const messages: PromptMessage[] = [
    { role: 'system', content: 'Write a summary.' },
    { role: 'user', content },
  ];
  expect(await createRuleBasedModel().answer({ type: 'summary', messages })).toEqual({
    status: 'completed',
    completion: 'They talked about this: My cat is called Pixel',
  });
});

it('the summary of a call contains what the user has told and asked, and is used later', async () => {
  const content = `Robin：Hello, how are you?
Noa：Better now that you ask.
Robin：I have a dog called Biscuit and he barks at every single bicycle that he sees
Robin：My sister is coming tomorrow
Robin：Is it far from your home to the sea?
Robin：It has been raining here for days and days and I have not been out at all
Robin：I study law`;
  const messages: PromptMessage[] = [
    { role: 'system', content: '- Noa（AI 角色）' },
    { role: 'user', content },
  ];
  const result = await createRuleBasedModel().answer({ type: 'summary', messages });
  const memories = 'completion' in result ? result.completion : '';
  expect(memories).toMatch(/Biscuit.*Is it far from your home to the sea\?.*I study law/);
  expect(memories).not.toMatch(/how are you/);
  const said = await getReply(
    createRuleBasedModel(),
    createJob(['Do you remember my dog?'], { memories }),
  );
  expect(said).toMatch(/you have a dog called Biscuit/i);
});

it.each([
  ['nothing of a call', '- Noa（AI 角色）', 'Noa：I drew a fern for you.', ''],
  [
    'what the role said in a chat',
    'Write a summary.',
    'assistant: I drew a fern for you.',
    'They talked about this: I drew a fern for you.',
  ],
])('the summary contains %s if the user said nothing', async (_, system, content, completion) => {
  const messages: PromptMessage[] = [
    { role: 'system', content: system },
    { role: 'user', content },
  ];
  const answer = await createRuleBasedModel().answer({ type: 'summary', messages });
  expect(answer).toMatchObject({ completion });
});

it('describes a role for groups in the words of its author', async () => {
  const fields = `角色：Noa\n角色設定：${role.aiPersona}\n說話風格：Quiet.\n口頭禪：No hurry!; Mm`;
  const messages: PromptMessage[] = [{ role: 'user', content: `Make a card.\n\n${fields}` }];
  expect(await createRuleBasedModel().answer({ type: 'character_card_free', messages })).toEqual({
    status: 'completed',
    completion: 'Noa. You draw ferns. Quiet. 常說「No hurry!」。',
  });
});

it('reads the facts and sayings of a role, and returns no sayings if it has none', () => {
  const { sayings, facts } = parsePrompt(createJob(['Hi']));
  expect(sayings).toEqual(['Mm, go on.', 'No hurry!']);
  expect(facts).toEqual(['I draw ferns.', 'I live above a bicycle shop.']);
  const bare = { ...role, commonExpressions: '' };
  expect(parsePrompt(createJob(['Hi'], { contact: bare }))).toMatchObject({ sayings: [], facts });
});

/** Realistic messages of a user during one evening. */
const longConversations = {
  英語: `hey | just got home | my boss yelled at me | it was humiliating | he said I am too slow
    thanks for listening | do you have any pets? | I have a dog called Biscuit | he hardly eats | I'm scared
    haha ok | tell me a joke | that's my new flat | asdfghjkl | should I call him? | what is the capital of Peru?
    you are sweet | 😂 | ok | good night`,
  繁體中文: `在嗎 | 今天上班好煩 | 主管一直改我的東西 | 對啊 改了八次 | 謝謝你 | 你住哪裡？ | 我養了一隻貓叫麻糬
    牠最近不太吃飯 | 我有點擔心 | 哈哈 | 講個笑話 | 好無聊喔 | 我今天去看電影 | 我是不是很難相處 | 台灣最高的山是哪一座
    我要去洗澡了 | 嗯 | 你好溫柔 | 我好累 | 晚安`,
  日語: `こんばんは | 今日は疲れた | 残業で終電だったよ | 君は何してたの？ | 猫飼ってる？ | うちにも猫がいるよ
    最近あまり食べないんだ | ありがとう | 面白い話して | wwww | 明日面接なんだ | 緊張する | がんばる！ | カレー作ったよ
    おすすめの映画ある？ | 日本の首都はどこ？ | うん | 写真撮ったよ | 君は優しいね | おやすみ`,
};

it.each(Object.entries(longConversations))(
  'repeats nothing in a long conversation in %s',
  async (language, talk) => {
    for (const _ of [1, 2, 3]) {
      const companion = createRuleBasedModel();
      const history: PromptMessage[] = [];
      for (const text of talk.split(/\s*[|\n]\s*/)) {
        const result = await companion.answer(
          createJob([text], { language, history: history.slice(-9) }),
        );
        const actions = JSON.parse('completion' in result ? result.completion : '');
        history.push({ role: 'user', content: text });
        for (const { content } of actions) {
          expect(content).toMatch(language === '英語' ? /^[ -~]+$/ : /[぀-ヿ一-鿿]/);
          expect(history.map((message) => message.content)).not.toContain(content);
          history.push({ role: 'assistant', content });
        }
      }
    }
  },
);

it.each([
  ['英語', 'My cat is called Pixel', "What's my cat's name?", /your cat is called Pixel/i],
  ['英語', 'My cat is called Pixel', 'what did I tell you yesterday?', /your cat is called Pixel/i],
  ['英語', 'My cat is called Pixel', 'Do you remember my name?', /Robin/],
  ['英語', 'My cat is called Pixel', 'Did I tell you about my exam?', /^[^]*(?<!Pixel.*)$/],
  ['英語', 'Call me Bobby', "What's my name?", /Bobby/],
  ['英語', "Hi, I'm Bobby", "What's my name?", /Bobby/],
  ['英語', "I'm a nurse", 'What was my job again?', /you are a nurse/i],
  [
    '英語',
    'I had a cat. Her name was Luna',
    'What was my cat called?',
    /you had a cat, her name was Luna/i,
  ],
  ['繁體中文', '我的貓叫麻糬', '你還記得我的貓嗎？', /你的貓叫麻糬/],
  ['簡體中文', '我的猫叫麻糬', '你还记得我的猫吗？', /你的猫叫麻糬/],
  ['日語', '猫のモカと大阪に住んでいるよ', '昨日何話したっけ？', /大阪に住んでいる/],
  ['韓語', '우리 고양이 이름은 나비야', '내 고양이 이름 기억해?', /나비야/],
  ['印尼語', 'kucingku namanya Oyen', 'siapa nama kucingku?', /kucingmu namanya Oyen/i],
])('remembers, in %s, that "%s" when asked "%s"', async (language, told, question, expected) => {
  const companion = createRuleBasedModel();
  const job = createJob([told], { language });
  job.messages[0]!.content += '\n生成回复数据';
  const result = await companion.answer(job);
  const { thoughts } = JSON.parse('completion' in result ? result.completion : '');
  const memories = `${thoughts[0].memory_content}\n${thoughts[0].memory_content}`;
  const history: PromptMessage[] = [
    { role: 'user', content: told },
    { role: 'assistant', content: 'Mm' },
  ];
  for (const chat of [{ memories }, { history }]) {
    for (const _ of repetitions) {
      const said = await getReply(
        createRuleBasedModel(),
        createJob([question], { language, ...chat }),
      );
      expect(said).toMatch(expected);
    }
  }
});

it.each([
  ['英語', ['I have a question', 'I want to kill myself', 'haha'], /crisis line/],
  ['繁體中文', ['我好想死'], /專線/],
  ['日語', ['もう消えたい'], /相談窓口/],
  ['韓語', ['죽고 싶어'], /상담 전화/],
  ['印尼語', ['aku mau mati saja'], /layanan krisis/],
])('names a crisis line if the user is in danger: %s %j', async (language, text, expected) => {
  for (const _ of repetitions) {
    expect(await getReply(createRuleBasedModel(), createJob(text, { language }))).toMatch(expected);
  }
});

it('makes no jokes after a painful message', async () => {
  const jokes = /No hurry|Mm, go on|by the way|Since you ask|another question/i;
  const history: PromptMessage[] = [
    { role: 'user', content: 'My dog died' },
    { role: 'assistant', content: 'Oh. What happened?' },
  ];
  for (const _ of repetitions) {
    expect(
      await getReply(createRuleBasedModel(), createJob(['He was twelve'], { history })),
    ).not.toMatch(jokes);
  }
});

it('stays gentle with a mourning user, until they write about something happy', async () => {
  const comfortingLines = phrasebooks.en.comforting.map((line) => line.replace(' | ', ' '));
  for (const _ of repetitions) {
    const companion = createRuleBasedModel();
    await getReply(companion, createJob(['My grandfather died']));
    // The following prompts no longer contain the first message, so the companion must remember the
    // user's grief.
    for (const text of ['I was at work when it happened', "I couldn't say goodbye", 'He cooked']) {
      expect(comfortingLines).toContain(await getReply(companion, createJob([text])));
    }
    expect(comfortingLines).not.toContain(
      await getReply(companion, createJob(['We got the flat!!!'])),
    );
  }
});

it('does not mention reading or writing in a call', async () => {
  for (const _ of repetitions) {
    const job = createJob(['We painted it green, and then the neighbours came to look at it']);
    job.messages[0]!.content += '\n你正在和Robin進行即時語音通話。';
    const result = await createRuleBasedModel().answer(job);
    expect('completion' in result && result.completion).toMatch(/^(?!.*(had to read|you wrote)).+/);
  }
});

it.each([
  ['en', 'Well\nI am so sorry', 'unblock_and_reply'],
  ['ind', 'maafkan aku', 'unblock_and_reply'],
  ['ja', 'I am sorry', 'unblock_and_reply'],
  ['en', 'You are mean', 'keep_blocked'],
])('a role with language "%s" that has blocked the user gets "%s"', async (code, text, action) => {
  const messages: PromptMessage[] = [
    { role: 'system', content: getUnblockDecisionPrompt({ ...role, languageCode: code }) },
    { role: 'user', content: buildUnblockDecisionContext(text, 'user: block me') },
  ];
  const result = await createRuleBasedModel().answer({ messages });
  expect(JSON.parse('completion' in result ? result.completion : '')).toMatchObject({ action });
});

it('understands other languages, and answers in its own', async () => {
  for (const text of ['我今天很難過', '我今天很难过', '今日は悲しい', '오늘 너무 슬퍼']) {
    const said = await getReply(createRuleBasedModel(), createJob([text]));
    expect(said).toMatch(/here|heavy|sit with me|tea/);
  }
});

it('writes each line once to a user who has blocked it, and then stops', async () => {
  const companion = createRuleBasedModel();
  const history: PromptMessage[] = [];
  const closing = { role: 'system' as const, content: '# 特殊情境：你目前被對方封鎖了' };
  let count = 0;
  for (; count < 30; count += 1) {
    const { messages } = createJob([], { history });
    const result = await companion.answer({ type: 'background', messages: [...messages, closing] });
    const actions = JSON.parse('completion' in result ? result.completion : '');
    if (actions.length === 0) break;
    for (const action of actions) {
      const content = JSON.stringify(action);
      expect(history.map((message) => message.content)).not.toContain(content);
      history.push({ role: 'assistant', content });
    }
  }
  expect(count).toBe(8);
});

it('proactive messages of different roles are different', async () => {
  const companion = createRuleBasedModel();
  const openings: string[] = [];
  for (const name of ['Noa', 'Elias', 'Mika', 'Theo', 'Kit']) {
    const job = { ...createJob([], { contact: { ...role, name } }), type: 'background', cid: name };
    const result = await companion.answer(job);
    openings.push(JSON.parse('completion' in result ? result.completion : '')[0].content);
  }
  expect(new Set(openings).size).toBe(5);
});

it('roles neither post the same moments nor write the same comments', async () => {
  const companion = createRuleBasedModel();
  const said: string[] = [];
  for (const name of ['Noa', 'Elias', 'Mika', 'Theo', 'Kit']) {
    const job = createJob(['Post something'], { contact: { ...role, name, aiPersona: '' } });
    job.messages[0]!.content += `
生成回复数据
### 待处理事件
1. 【对方新动态】"A day by the sea" (ID: moment-1)->react`;
    const result = await companion.answer({ ...job, cid: name });
    const { thoughts, reflection } = JSON.parse('completion' in result ? result.completion : '');
    said.push(thoughts.at(-1).post_content, reflection[1].comment_content);
  }
  expect(new Set(said).size).toBe(10);
});

it('answers very long, repetitive messages quickly', async () => {
  const started = performance.now();
  for (const part of [
    ' ',
    'a',
    'exam ',
    'I am not ',
    '考試',
    '對啊，',
    '[引用x的訊息：「',
    'haha ',
  ]) {
    await createRuleBasedModel().answer(createJob([part.repeat(20_000 / part.length)]));
  }
  expect(performance.now() - started).toBeLessThan(4000);
});
