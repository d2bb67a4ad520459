/*
 * Checks the finished system prompt as text: its headings, the offered actions, the examples, and
 * the stickers and moments that it includes. Most tests start from one role and override a few
 * options through `buildPrompt`. `Math.random` is replaced before each test, because chance
 * decides which actions and stickers a prompt contains. One test also feeds the examples to the
 * app's own reply parser, so the prompt and the parser cannot drift apart unnoticed.
 */
import { MomentImageUnderstandStatus, type Contact, type MomentItem } from '@/model';
import { parseAIResponse } from '../../reply/parseAIResponse';
import type { PendingMomentEvent } from '../pendingMomentEvents';
import { getChatPrompt, type ChatPromptOptions } from './getChatPrompt';

const HOUR = 60 * 60 * 1000;
const role: Partial<Contact> = {
  id: 'role',
  name: '林深',
  gender: 'male',
  status: '在线',
  aiPersona: '话不多的书店老板',
  memories: '喜欢下雨',
  languageCode: 'zh-TW',
};
const profile = { id: 'user', name: '小雨' };
/**
 * The options are spread last and replace whole values, so a test that passes its own `contact`
 * must spread `role` into it to keep the other fields.
 */
const buildPrompt = (options: Partial<ChatPromptOptions> = {}) =>
  getChatPrompt({ contact: role, profile, currencyCode: 'TWD', ...options });

/**
 * `age` is in milliseconds before now. `extra` comes last and can override any default.
 */
const moment = (id: string, userId: string, age: number, extra = {}): MomentItem => ({
  id,
  userId,
  content: `moment ${id}`,
  createdAt: Date.now() - age,
  likes: [],
  comments: [],
  visibility: 'public',
  ...extra,
});
/**
 * The quotes and the line break are deliberate: they would break the one-line entry in the list of
 * events if the text were inserted without escaping.
 */
const newMoment: PendingMomentEvent = {
  type: 'new_moment',
  momentId: 'm1',
  momentContent: '下雨了 "真好"\n',
};

const getHeadings = (prompt: string) => prompt.split('\n').filter((line) => line.startsWith('#'));

// 0.99 is higher than every probability in `AI_BEHAVIOR_CONFIG` except those of 1, so by default
// an action with a "sometimes" setting is not drawn.
beforeEach(() => jest.spyOn(Math, 'random').mockReturnValue(0.99));
afterEach(() => jest.restoreAllMocks());

it('requests a list of actions for an ordinary reply', () => {
  const prompt = buildPrompt();
  // The exact list also shows what is absent: an ordinary reply has no recall rules, and without a
  // sticker list there is no heading for one, although `sticker` is offered.
  expect(getHeadings(prompt)).toEqual([
    '# 任务：扮演 林深 生成回复',
    '## 核心要求 (必须严格遵守)',
    '### 结构定义(必须严格遵守)',
    '### 正确示例',
    '### 字段逻辑约束',
    '### 禁止行为 (红线)',
    '### 可用类型',
    '# 上下文',
    '## 你的信息',
    '## 对方信息',
    '## 其他信息',
    '### 转账币种与当地物价',
  ]);
  expect(prompt).toContain('可用类型 (type)：text, change_status, ban, transfer, sticker, tap。');
  // The persona follows the status line directly, which shows that fields without a value leave no
  // blank lines.
  expect(prompt).toContain('\n你是 林深 (male)，当前状态：在线\n角色设定：话不多的书店老板\n');
  expect(prompt).toContain('记忆：喜欢下雨\n\n## 对方信息\n小雨');
  expect(prompt).toContain('繁體中文');
});

it('requests thoughts and reflection when they are due', () => {
  const options = { isAsyncTurn: true, pendingEvents: [newMoment], isFirstAsyncTurnToday: true };
  const prompt = buildPrompt(options);
  expect(getHeadings(prompt)).toEqual([
    '# 任务：扮演 林深 生成回复数据',
    '## 核心要求 (必须严格遵守)',
    '## 输出格式 (必须严格遵守)',
    '### 输出结构定义',
    '### 字段逻辑约束',
    '### 禁止行为 (红线)',
    '### 正确示例',
    '### [messages]',
    '### [thoughts]',
    '### [reflection]',
    '## 角色撤回（本对话尚未撤回过，本轮优先）',
    '# 上下文',
    '## 你的信息',
    '## 对方信息',
    '## 其他信息',
    '### 转账币种与当地物价',
    '### 待处理事件',
  ]);
  expect(prompt).toContain('1. 【对方新动态】"下雨了 \\"真好\\"\\n" (ID: m1) ->');
  // The heading stands alone on its line twice: once among the messages, and again in front of the
  // recall rules at the end of the actions.
  expect(prompt.match(/^recalled_message$/gm)).toHaveLength(2);
  expect(prompt).toMatch(/必需项.*"recalled_message".*"change_tap_suffix"/);
  expect(buildPrompt({ ...options, hasRecalledInConversation: true })).toContain(
    '## 角色撤回（可选用）',
  );
});

it('contains examples that the app can parse', () => {
  for (const prompt of [buildPrompt(), buildPrompt({ isAsyncTurn: true })]) {
    // Takes the sample answer out of the prompt by its content. The two prompts cover both
    // formats, a list of actions and an object with thoughts.
    const answer = /^.*"content":"hi".*$/m.exec(prompt)![0];
    expect(parseAIResponse(answer).messages).toEqual([{ type: 'text', content: 'hi' }]);
    const examples = [...prompt.matchAll(/^(\w+).*\n参数: .*\n示例: (.*)$/gm)];
    // Without this minimum, a changed layout that the pattern no longer matches would leave the
    // loop below with nothing to check, and the test would still pass.
    expect(examples.length).toBeGreaterThanOrEqual(4);
    for (const [, type, example] of examples) expect(JSON.parse(example!)).toMatchObject({ type });
  }
});

// In these rows, the range goes from one below the maximum to one above it, but not below 1: 8
// gives 7 to 9, while 1 gives 1 to 2.
it.each([
  ['the default', undefined, '4 到 6'],
  ['a maximum of 1', 1, '1 到 2'],
  ['a maximum of 8', 8, '7 到 9'],
])("requests the number of messages in the role's settings: %s", (_, maximum, range) => {
  const msgRange: Contact['msgRange'] = maximum ? [1, maximum] : undefined;
  expect(buildPrompt({ contact: { ...role, msgRange } })).toContain(`数组包含 ${range}`);
});

it('does not offer actions that the settings or the daily limits forbid', () => {
  // 0 is below each configured probability, so every "sometimes" setting now succeeds. What is
  // still missing later in this test is therefore due to limits or settings, not to chance.
  jest.mocked(Math.random).mockReturnValue(0);
  const activeRole: Partial<Contact> = {
    ...role,
    stickersFrequency: 'sometimes',
    pokeFrequency: 'sometimes',
    momentFrequency: 'sometimes',
    voice: { voiceId: 'v', frequency: 'sometimes' },
  };
  // The colon and the full stop around the list in the assertion make it exact: an additional type
  // at either end would fail.
  const all = 'text, change_status, ban, transfer, sticker, tap, voice_message';
  expect(buildPrompt({ contact: activeRole })).toContain(`：${all}。`);

  const actionsAtLimit = new Set(['transfer', 'tap', 'recalled', 'wx_post'] as const);
  const prompt = buildPrompt({
    contact: activeRole,
    isAsyncTurn: true,
    rateLimitedTypes: actionsAtLimit,
  });
  expect(prompt).not.toMatch(/^(transfer|tap|recalled_message)\b/m);
  expect(prompt).not.toContain('转账币种');
  // The closing words must follow `create_memory` directly, so no `wx_post_draft` is required
  // after it once posts have reached their limit.
  expect(prompt).toMatch(/必需项.*"create_memory" 的动作。/);

  const restrictedRole: Partial<Contact> = {
    ...activeRole,
    stickersFrequency: 'never',
    allowTransfer: false,
  };
  expect(buildPrompt({ contact: restrictedRole })).toContain(
    '：text, change_status, ban, tap, voice_message。',
  );
});

it('offers ten random stickers', () => {
  jest.mocked(Math.random).mockReturnValue(0.5);
  const stickers = Array.from({ length: 25 }, (_, i) => ({
    id: `s${i}`,
    name: `n${i}`,
    image: 'x',
  }));
  const contact: Partial<Contact> = { ...role, stickersFrequency: 'always' };
  const prompt = buildPrompt({ contact, remoteStickerListForAI: stickers });
  // The dot stops at the end of a line, so this captures just the JSON array below the heading.
  const offered = JSON.parse(/### 可用表情列表\n(.*)/.exec(prompt)![1]!) as { id: string }[];
  // Counting distinct IDs also catches a sticker that was chosen twice.
  expect(new Set(offered.map(({ id }) => id)).size).toBe(10);
  expect(Object.keys(offered[0]!)).toEqual(['id', 'name']);
});

it("includes recent moments with recognized images, and the role's own only with thoughts", () => {
  // 73 hours is just past the limit of 3 days (72 hours). The unseen moment is recent, but its
  // image has not been recognized yet.
  const moments = [
    moment('old', 'user', 73 * HOUR),
    moment('unseen', 'user', HOUR, { imageUnderstandStatus: MomentImageUnderstandStatus.PENDING }),
    moment('fresh', 'user', HOUR),
    moment('own', 'role', HOUR),
  ];
  const getIncludedMoments = (options: Partial<ChatPromptOptions>) =>
    ['old', 'unseen', 'fresh', 'own'].filter((id) =>
      buildPrompt({ moments, ...options }).includes(`moment ${id}`),
    );
  expect(getIncludedMoments({})).toEqual([]);
  // With `includeMoments` alone, the role's own moment is missing, because the lines about the
  // role include it only in an async turn.
  expect(getIncludedMoments({ includeMoments: true })).toEqual(['fresh']);
  expect(getIncludedMoments({ isAsyncTurn: true })).toEqual(['fresh', 'own']);
});
