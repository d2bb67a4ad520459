/*
 * Tests the rule-based model through whole rounds of group chat: the app's prompt builders produce
 * the messages, the model answers, and regular expressions read the turns and memories back from
 * its XML. `createGroup` returns a function that plays one round and remembers it, so repeated
 * calls form a conversation, while a new `createGroup` starts with an empty history. Because
 * replies are partly random, many tests repeat their rounds and check properties of the turns
 * instead of exact texts.
 */
import {
  buildGroupContextPrompt,
  buildGroupCurrentTurnPrompt,
} from '@/chat/group/director/contextPrompt';
import { getGroupDirectorCurrentInfo } from '@/chat/group/director/currentInfoPrompt';
import { getGroupDirectorPrompt } from '@/chat/group/director/directorPrompt';
import type { Locale } from '../../../http/texts';
import { getDefaultRoles } from '../../../seed/roles';
import type { PromptMessage } from '../../chatJob';
import { createRuleBasedModel } from '../createRuleBasedModel';
import { phrasebooks } from '../phrases';

// Load only the prompts of `@/ai` and `@/chat/group/memories`, because this test needs nothing
// else.
jest.mock('@/ai', () => ({
  ...jest.requireActual('@/ai/prompt/constraints'),
  ...jest.requireActual('@/ai/prompt/lines'),
}));
jest.mock('@/chat/group/memories', () =>
  jest.requireActual('@/chat/group/memories/groupMemoryPrompt'),
);

/**
 * The patterns check a turn after the members' names are removed. Those for `en` and `id` are
 * anchored, so the whole text must be printable ASCII. The other three need just one character of
 * their script.
 */
const languageNames: Record<Locale, [name: string, letters: RegExp]> = {
  en: ['英語', /^[\x20-\x7e]+$/],
  'zh-TW': ['繁體中文', /[一-鿿]/],
  ja: ['日語', /[぀-ヿ]/],
  ko: ['韓語', /[가-힣]/],
  id: ['印尼語', /^[\x20-\x7e]+$/],
};

/** Creates the members of a group: one role per given language. */
const createMembers = (...locales: Locale[]) =>
  locales.map((locale, at) => {
    // The position selects the role as well as the locale: `createMembers('en', 'ja')` takes the
    // first English and the second Japanese role.
    const role = getDefaultRoles(locale)[at];
    const { nickname: name = '', speakingStyle, commonExpressions, persona = '' } = role ?? {};
    // The `。` separators matter, because `parseRoleCard` looks for the sayings between two of
    // them.
    const card = [name, speakingStyle, commonExpressions, persona.slice(0, 100)].join('。');
    const [replyLanguageName] = languageNames[locale];
    return { roleId: `role-${at}`, name, locale, briefCard: card.slice(0, 150), replyLanguageName };
  });

type Members = ReturnType<typeof createMembers>;
interface Turn {
  name: string;
  sentences: string[];
}

/**
 * Reverses `escapeXml`. `&amp;` must come last: a literal `&lt;` is escaped as `&amp;lt;`, and
 * decoding `&amp;` first would turn it into `<`.
 */
const decode = (text: string) =>
  text
    .replaceAll('&lt;', '<')
    .replaceAll('&gt;', '>')
    .replaceAll('&quot;', '"')
    .replaceAll('&apos;', "'")
    .replaceAll('&amp;', '&');
/**
 * Returns the capture groups of each match without the full match. `matchAll` throws if the
 * pattern lacks the `g` flag.
 */
const findMatch = (text: string, pattern: RegExp) =>
  [...text.matchAll(pattern)].map(([, ...groups]) => groups);

/**
 * Each call adds the user's lines and then the parsed replies to `history`, so a caller must await
 * one round before starting the next.
 */
function createGroup(members: Members) {
  const companion = createRuleBasedModel();
  const history: string[] = [];
  return async (said: string[], { extractMemories = false, remembered = '' } = {}) => {
    const toContext = (content: string) => ({ role: 'user' as const, content });
    const told = [
      ...(remembered ? [`【群聊長期記憶】\n- ${remembered}`] : []),
      ...history.slice(-19),
    ];
    // A text that starts with `（` is a system note and gets no user prefix. `parseUserMessages`
    // then skips it, which leaves `messages` empty, as in a new group.
    const news = said.map((text) => (text.startsWith('（') ? text : `使用者：${text}`));
    // `parseGroupPrompt` recognises these sections by how they begin, not by their position. Empty
    // ones are dropped below.
    const texts = [
      buildGroupContextPrompt(told.map(toContext)),
      buildGroupCurrentTurnPrompt(news.map(toContext)),
      getGroupDirectorCurrentInfo({ extractMemories }),
    ];
    const system = getGroupDirectorPrompt(members, { enableMemories: true });
    const messages: PromptMessage[] = [
      { role: 'system', content: system },
      ...texts.filter(Boolean).map(toContext),
    ];
    const result = await companion.answer({ messages, cid: 'group' });
    const completion = result.status === 'completed' ? result.completion : '';
    // The `s` flag is needed because a turn spans several lines. Ids start at 1, so `r2` is
    // `members[1]`, and an id without a member, such as `r9`, gets an empty name.
    const turns = findMatch(completion, /<turn speakerId="r(\d)">(.*?)<\/turn>/gs).map(
      ([id, body = '']): Turn => ({
        name: members[Number(id) - 1]?.name ?? '',
        sentences: findMatch(body, /<sentence>(.*?)<\/sentence>/gs)
          .flat()
          .map(decode),
      }),
    );
    // Each sentence becomes its own history item with the speaker's name in front, since
    // `parseGroupPrompt` finds the speaker by that prefix.
    const spoken = turns.flatMap(({ name, sentences }) =>
      sentences.map((one) => `${name}：${one}`),
    );
    history.push(...news, ...spoken);
    const memories = findMatch(completion, /<memory speakerId="(r\d)">(.*?)<\/memory>/gs).map(
      (one) => one.map(decode),
    );
    return { result, completion, turns, memories };
  };
}

/**
 * The entries are all undefined; only their number counts.
 */
const repetitions = Array.from({ length: 30 });
const englishMembers = createMembers('en', 'en', 'en', 'en', 'en');
const names = englishMembers.map(({ name }) => name);

it('each role speaks its own language, without repetitions or open questions at the end', async () => {
  const members = createMembers('en', 'zh-TW', 'ja', 'ko', 'id');
  const talk = createGroup(members);
  const said = [
    'hello',
    'I am tired',
    'Tea & <cake>',
    'I went to the sea',
    'My cat is called Pixel',
  ];
  // Holds the sentences of the previous round only.
  let before: string[] = [];
  for (const at of repetitions.keys()) {
    // All rounds belong to one conversation and cycle through the five messages, so the sixth
    // round says "hello" again.
    const { turns } = await talk([said[at % said.length] ?? '']);
    expect(turns.length).toBeGreaterThanOrEqual(3);
    expect(turns.length).toBeLessThanOrEqual(6);
    const sentences = turns.flatMap((turn) => turn.sentences);
    // The sizes match only if no sentence occurs twice in this round and the previous one: after 7
    // sentences, 8 more must give 15 different ones.
    expect(new Set([...before, ...sentences]).size).toBe(before.length + sentences.length);
    before = sentences;
    for (const turn of turns) {
      const { locale = 'en' } = members.find(({ name }) => name === turn.name) ?? {};
      // Turns may address members whose names are in another script, so names are removed before
      // the language check.
      const own = members.reduce(
        (text, { name }) => text.replaceAll(name, ''),
        turn.sentences.join(''),
      );
      expect(own).toMatch(languageNames[locale][1]);
    }
    // The round must not end with a question to another role.
    const end = turns.at(-1)?.sentences.at(-1) ?? '';
    // A closing question that names no member counts as one to the user and is allowed.
    expect(members.some(({ name }) => end.includes(name)) && /[?？]$/.test(end)).toBe(false);
  }
});

it.each([
  ['[@Theo] @Theo where are you?', ['Theo']],
  ['[@Kit、Noa] @Kit @Noa good night', ['Kit', 'Noa']],
  ['[引用Elias的訊息：「Soup?」]yes', ['Elias']],
  ['我拍了拍「Mika」 on the head', ['Mika']],
  ['Have you slept, Noa?', ['Noa']],
  ['@所有人 I passed!', names],
])('the members that a message mentions answer first: %s', async (text, expected) => {
  for (const _ of repetitions) {
    const { turns } = await createGroup(englishMembers)([text]);
    const first = turns.slice(0, expected.length).map(({ name }) => name);
    // Sorting leaves open who starts: Kit may answer before Noa or after.
    expect(first.sort()).toEqual([...expected].sort());
    const others = new Set(turns.map(({ name }) => name).filter((name) => !first.includes(name)));
    // Besides the mentioned members, at most one other may join in, however many turns follow.
    expect(others.size).toBeLessThanOrEqual(1);
  }
});

it('echoes omit the names of members, with their commas', async () => {
  for (const _ of repetitions) {
    const { turns } = await createGroup(englishMembers)([
      '[@Theo] Hello from the other phone, @Theo',
    ]);
    const said = turns.flatMap(({ sentences }) => sentences).join('\n');
    expect(said).not.toMatch(/,\s*[.!?]/);
  }
});

it('each role only tells facts about itself', async () => {
  const members = createMembers('zh-TW', 'zh-TW', 'zh-TW', 'zh-TW', 'zh-TW');
  // One keyword per member, in the order of `members`.
  const facts = ['植物', '電台', '烘焙坊', '獸醫', '天文台'];
  for (const _ of repetitions) {
    const { turns } = await createGroup(members)(['你們是做什麼工作的？']);
    for (const { name, sentences } of turns) {
      const own = members.findIndex((member) => member.name === name);
      const told = facts.filter((fact) => sentences.join('').includes(fact));
      // A turn may reveal nothing or the speaker's own fact: for the second member, `told` must be
      // `[]` or `['電台']`.
      expect([[], [facts[own]]]).toContainEqual(told);
    }
  }
});

it('nobody teases a sad user', async () => {
  for (const _ of repetitions) {
    const { turns } = await createGroup(englishMembers)(['My grandmother died last week.']);
    expect(turns.flatMap(({ sentences }) => sentences).join(' ')).not.toMatch(
      /charming|jealous|neighbours|smiling|practised/,
    );
  }
});

it('a message that follows quickly is answered without a second greeting', async () => {
  // One greeting line can hold several sentences, so it is split to be comparable with the single
  // sentences of a turn.
  const greetings = phrasebooks.en.answers.greeting.flatMap((line) => line.split(' | '));
  for (const _ of repetitions) {
    const talk = createGroup(englishMembers);
    await talk(['hello']);
    const { turns } = await talk(['hello', 'We painted the kitchen green.']);
    expect(turns.length).toBeGreaterThanOrEqual(3);
    const sentences = turns.flatMap((turn) => turn.sentences);
    expect(sentences.filter((sentence) => greetings.includes(sentence))).toEqual([]);
  }
});

it('in a new group, all members greet each other once, but not the user', async () => {
  const { turns } = await createGroup(englishMembers)(['（系統提示：使用者剛剛建立了這個群聊。）']);
  // Five turns can only contain all five names if nobody speaks twice before everyone has spoken.
  expect(
    turns
      .slice(0, 5)
      .map(({ name }) => name)
      .sort(),
  ).toEqual([...names].sort());
  expect(turns.flatMap(({ sentences }) => sentences).join()).not.toContain('系統');
});

it('returns new facts as memories of the members who were told, if the prompt asks for them', async () => {
  const extractMemories = true;
  const toAll = await createGroup(englishMembers)(['My birthday is in May'], { extractMemories });
  // The message mentions nobody, so the single fact is stored for several of the speakers.
  expect(toAll.memories.length).toBeGreaterThan(1);
  const toOne = await createGroup(englishMembers)(['[@Theo] @Theo I like "plums"'], {
    extractMemories,
  });
  // Theo is the fourth member, hence `r4`. As the only one mentioned, he alone gets the memory.
  expect(toOne.memories).toEqual([['r4', 'They told me: I like "plums"']]);

  // Contains the fact word for word, because extraction skips a fact whose text already occurs in
  // the memories.
  const remembered = 'They told me: My birthday is in May';
  const known = { extractMemories, remembered };
  // A known fact and a message without facts must both give an empty element, not a missing one.
  for (const [text, options] of [
    ['My birthday is in May', known],
    ['Hello', { extractMemories }],
  ] as const) {
    const { completion } = await createGroup(englishMembers)([text], options);
    expect(completion).toContain('<memories></memories>');
  }
  expect((await createGroup(englishMembers)(['My birthday is in May'])).completion).not.toContain(
    'memories',
  );
});

it('returns invalid replies when a tester asks for them, but not to the next message', async () => {
  const ask = (...text: string[]) => createGroup(englishMembers)(text);
  expect((await ask('broken XML')).completion).toMatch(/^<response>.*[^>]$/);
  // The reply uses the id `r9`, which the helper turns into an empty name.
  expect((await ask('an unknown speaker')).turns).toMatchObject([{ name: '' }]);
  expect((await ask('a plain text answer')).completion).toMatch(/^[^<[{]+$/);
  expect((await ask('a failing answer')).result.status).toBe('failed');
  expect((await ask('a self-harm answer')).result).toEqual({
    status: 'rejected',
    warning: 'self_harm_or_suicidal_ideation',
  });
  // Only the last new message can request a failure. `parseGroupPrompt` drops the earlier request,
  // so the round is neither broken nor about XML.
  const { turns } = await ask('broken XML', 'It rains.');
  expect(turns.length).toBeGreaterThanOrEqual(3);
  expect(JSON.stringify(turns)).not.toMatch(/xml/i);
});
