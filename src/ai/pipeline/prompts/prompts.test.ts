import { getLocales } from 'expo-localization';
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { queryClient, queryKeys } from '@/core/query';
import { atomStore, momentsAtom, setImmersiveRoleplayEnabled } from '@/core/state';
import type { Contact, LocalMessage, MomentItem } from '@/model';
import type { AiRequestMessage } from '../../jobs/completionRequest';
import { createMessage } from '../delivery/createMessage';
import { generateReply } from '../run/generateReply';
import { addContact, toReplyInput } from '../testing';

/*
 * Compares complete prompts with the text files in this folder, so that code reviews show each
 * change of a prompt. To update the files, run `UPDATE_PROMPTS=1 npx jest src/ai/pipeline/prompts`.
 */

jest.mock('expo-localization', () => ({ getLocales: jest.fn() }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));
jest.mock('@/store/db/shouldUseDatabase', () => ({ shouldUseDatabase: () => false }));

const MINUTE = 60_000;
const NOW = new Date(2026, 0, 5, 21, 5, 7).getTime();
const HOUR_AGO = NOW - 60 * MINUTE;

beforeEach(() => {
  jest.useFakeTimers({ now: NOW });
  jest.spyOn(Math, 'random').mockReturnValue(0);
  jest.mocked(getLocales).mockReturnValue([{ languageTag: 'zh-TW', regionCode: 'TW' }] as never);
});
afterEach(() => jest.useRealTimers());

async function expectPrompt(name: string, contact: Contact, messages: LocalMessage[]) {
  let request: readonly AiRequestMessage[] = [];
  await generateReply({
    ...toReplyInput(contact, messages),
    profile: { id: 'user', name: '小雨', gender: 'female', status: '' },
    askModel: async (asked) => {
      request = asked;
      return '[{"type":"text","content":"好"}]';
    },
  });
  const told = request
    .map(({ role, content }) => `━━━ ${role}\n${content}\n`)
    .join('\n')
    // Replace this timestamp, because its value depends on the time zone of the computer that runs
    // the test.
    .replaceAll(String(HOUR_AGO), '<an hour ago>');
  const file = join(__dirname, `${name}.txt`);
  if (process.env.UPDATE_PROMPTS) writeFileSync(file, told);
  expect(told).toBe(readFileSync(file, 'utf8'));
}

/** Creates a chat from actions that are one minute apart. The last message has the current time. */
const chat = (...actions: [role: LocalMessage['role'], action: object | string][]) =>
  actions.map(([role, action], i) => ({
    ...createMessage(role, typeof action === 'string' ? action : JSON.stringify(action)),
    createdAt: NOW - (actions.length - 1 - i) * MINUTE,
  }));

const says = (content: string) => ({ type: 'text', content });

const bookseller: Partial<Contact> = {
  name: '林深',
  gender: 'male',
  status: '在整理書架',
  aiPersona: '巷口舊書店的老闆，話不多，記性很好。',
  speakingStyle: '句子短，不用驚嘆號。',
};

it('a new role', () =>
  expectPrompt(
    'newRole',
    addContact(bookseller),
    chat(['assistant', says('門沒鎖，進來吧。')], ['user', '你好，這裡有賣詩集嗎？']),
  ));

it('a long chat, on a turn in which the role also thinks', () => {
  const role = addContact({
    ...bookseller,
    creationMode: 'professional',
    age: '34',
    height: '181',
    identity: '舊書店老闆',
    firstMeeting: '下雨天，她進來躲雨。',
    commonExpressions: '慢慢來；不急',
    myPersona: '住在附近的插畫師，怕打雷。',
    tapSuffix: '的圍裙',
    interactionCount: 29,
    memoryCount: 30,
    msgRange: [1, 3],
    stickersFrequency: 'always',
    pokeFrequency: 'sometimes',
    momentFrequency: 'sometimes',
    voice: { voiceId: 'v', frequency: 'sometimes' },
    memoryList: [{ content: '她對花生過敏' }, { content: '喜歡坐窗邊的位子' }],
    autoSummary: { enabled: true, interval: 20, summary: '兩人因為一本絕版詩集熟了起來。' },
  });
  queryClient.setQueryData(
    [queryKeys.customStickers],
    [{ id: 's1', name: '貓打哈欠', image: 'a.png' }],
  );
  const moment = (id: string, userId: string, content: string): MomentItem => ({
    id,
    userId,
    content,
    createdAt: HOUR_AGO,
    likes: [],
    comments: [],
    visibility: 'public',
  });
  const comment = { id: 'c1', userId: 'user', content: '我也想看 "雨"', createdAt: NOW - MINUTE };
  atomStore.set(momentsAtom, [
    moment('m1', 'user', '畫完了今天的稿'),
    { ...moment('m2', role.id, '雨停了。'), comments: [comment] },
  ]);
  const recalled = { originalType: 'text', originalPayload: says('其實我有點想你') };
  return expectPrompt(
    'longChat',
    role,
    chat(
      ['user', '今天店裡忙嗎？'],
      ['assistant', says('還好。')],
      ['user', { type: 'sticker', id: 's1', name: '貓打哈欠', image: 'a.png' }],
      ['assistant', { type: 'tap', suffix: '的頭' }],
      ['user', { type: 'user_image', status: 'completed', completion: '一張未完成的水彩畫' }],
      ['user', { type: 'user_voice', url: 'a', status: 'completed', completion: '你覺得呢' }],
      [
        'assistant',
        { type: 'voice_message', content: '天空再淡一點。', url: 'file:a', duration: 2 },
      ],
      [
        'user',
        {
          type: 'transfer',
          amount: 52000,
          note: '書錢',
          status: 'received',
          transferRoleId: 'user',
        },
      ],
      ['user', { type: 'recalled_message', recallState: 'seen', recalledAt: 1, ...recalled }],
      ['assistant', { type: 'recalled_message', source: 'assistant_generated', ...recalled }],
      ['user', { type: 'gift', name: '熱可可', quantity: 2, price: 10, message: '趁熱喝' }],
      [
        'user',
        {
          ...says('這句是什麼意思？'),
          quotedMessage: { id: 'q', role: 'assistant', senderName: '林深', previewText: '還好。' },
        },
      ],
    ),
  );
});

it('a role that has blocked the user', () =>
  expectPrompt(
    'blockedUser',
    addContact({ ...bookseller, blocked: true, languageCode: 'zh-TW' }),
    chat(['user', '你走開'], ['assistant', says('好。')], ['user', '對不起，我不是那個意思。']),
  ));

it('a story', () => {
  const role = addContact({ ...bookseller, languageCode: 'en', myPersona: '住在附近的插畫師' });
  setImmersiveRoleplayEnabled(role.id, true);
  return expectPrompt(
    'story',
    role,
    chat(['assistant', says('林深把燈調暗。')], ['user', '我把傘靠在門邊。']),
  );
});
