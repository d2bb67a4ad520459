import { apiClient } from '@/core/api';
import { abortSession } from '@/core/events';
import {
  configAtom,
  DEFAULT_CHAT_CONFIG,
  messageTranslationsAtom,
  store,
  translationStateAtom,
} from '@/core/state';
import { detectLanguage } from './detectLanguage';
import { clearTranslation, executeTranslate, setDirectTranslation } from './messageTranslations';
import { translateText } from './translateText';
import { autoTranslate, type AutoTranslateOptions } from './useAutoTranslate';

jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  apiClient: { post: jest.fn() },
}));

const post = jest.mocked(apiClient.post);
const getTranslation = (id: string) => store.get(messageTranslationsAtom)[id];

beforeEach(() => {
  post.mockReset().mockResolvedValue({ translatedText: 'done' });
  store.set(messageTranslationsAtom, {});
  store.set(translationStateAtom, {});
});

test.each([
  ['Hello', null],
  ['The weather is lovely today, is it not?', 'en'],
  ['今天的晚霞很美，我們一起去看吧', 'zh-TW'],
  ['今天的晚霞很美，我们一起去看吧', 'zh-TW'],
  ['今日はとてもいい天気ですね', 'ja'],
  ['오늘은 날씨가 정말 좋네요', 'ko'],
  ['Сегодня очень хорошая погода', null],
])('the language of "%s" is %s', (text, code) => expect(detectLanguage(text)).toBe(code));

it('speaks of Indonesian as the server does', async () => {
  post.mockResolvedValueOnce({ translatedText: 'Halo', targetLang: 'id' });
  const translation = await translateText({ text: 'Hi', targetLang: 'ind' });
  expect(post).toHaveBeenCalledWith('/v1/translate/tool', { text: 'Hi', targetLang: 'id' });
  expect(translation).toEqual({ translatedText: 'Halo', targetLang: 'ind' });
  await expect(translateText({ text: ' \n', targetLang: 'en' })).rejects.toThrow('文本内容为空');
  expect(post).toHaveBeenCalledTimes(1);
});

it('keeps the last translation when a new one fails, and says so', async () => {
  await executeTranslate('m', 'A text', 'ja');
  expect(getTranslation('m')).toBe('done');
  post.mockRejectedValueOnce(new Error('Down'));
  const running = executeTranslate('m', 'A text', 'ko');
  expect(store.get(translationStateAtom)).toEqual({ m: 'loading' });
  await running;
  expect(store.get(translationStateAtom)).toEqual({ m: 'error' });
  expect(getTranslation('m')).toBe('done');
});

it('drops what comes for words that were changed meanwhile', async () => {
  let arrive!: (translation: object) => void;
  post.mockReturnValueOnce(new Promise((resolve) => (arrive = resolve)));
  const old = executeTranslate('m', 'Old words', 'ja');
  clearTranslation('m');
  const running = executeTranslate('m', 'New words', 'ja');
  arrive({ translatedText: 'old' });
  await Promise.all([old, running]);
  expect(getTranslation('m')).toBe('done');
  expect(store.get(translationStateAtom)).toEqual({});
});

it('gives the next user nothing of what was still on its way', async () => {
  const running = executeTranslate('m', 'A text', 'ja');
  abortSession();
  await running;
  expect(getTranslation('m')).toBeUndefined();
  // Whoever signs in to the same account again sees no spinner that never ends.
  expect(store.get(translationStateAtom)).toEqual({});
});

it('forgets the oldest translations once there are too many', () => {
  for (let i = 0; i < 500; i++) setDirectTranslation(`m${i}`, 'text');
  setDirectTranslation('m0', 'new text');
  expect(Object.keys(store.get(messageTranslationsAtom))).toHaveLength(500);
  setDirectTranslation('m500', 'text');
  expect(Object.keys(store.get(messageTranslationsAtom))).toHaveLength(100);
  expect(getTranslation('m0')).toBe('new text');
});

describe('by itself', () => {
  const english = 'The weather is lovely today, is it not?';
  const say = (text: string, type = 'text') => JSON.stringify({ type, content: text });
  const byText = { detectSourceLanguage: true };
  type Message = Parameters<typeof autoTranslate>[0];
  const cases: [string, Partial<Message>, AutoTranslateOptions, boolean][] = [
    ['a role in another language', {}, { roleLanguage: 'ja' }, true],
    ['a role in the same language, whatever it writes', {}, { roleLanguage: 'en' }, false],
    ['what a role speaks', { content: say('嗯', 'voice_message') }, {}, true],
    ['a sticker', { content: '{"type":"sticker","id":"a","name":"b"}' }, {}, false],
    ['bare words, which no role writes', { content: english }, {}, false],
    ["the user's words", { role: 'user' }, { roleLanguage: 'ja' }, false],
    ['a text that is in the language already', {}, byText, false],
    ['a text too short to tell', { content: say('Hi there') }, byText, true],
  ];

  test.each(cases)('%s', async (_, message, options, isTranslated) => {
    store.set(configAtom, {
      ...DEFAULT_CHAT_CONFIG,
      autoTranslate: true,
      translateLanguage: 'en',
    });
    autoTranslate({ id: 'm', role: 'assistant', content: say(english), ...message }, options);
    autoTranslate({ id: 'm', role: 'assistant', content: say(english), ...message }, options);
    expect(post).toHaveBeenCalledTimes(isTranslated ? 1 : 0);
  });
});
