import { apiClient } from '@/core/api';
import { abortAllRunningTasksOfSession } from '@/core/events';
import {
  atomStore,
  configAtom,
  DEFAULT_CHAT_CONFIG,
  messageTranslationsAtom,
  translationStateAtom,
} from '@/core/state';
import { detectLanguage } from './detectLanguage';
import { clearTranslation, executeTranslate, setDirectTranslation } from './messageTranslations';
import { translateText } from './translateText';
import { autoTranslate, type AutoTranslateOptions } from './autoTranslate';

jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  apiClient: { post: jest.fn() },
}));

const post = jest.mocked(apiClient.post);
const getTranslation = (id: string) => atomStore.get(messageTranslationsAtom)[id];

beforeEach(() => {
  post.mockReset().mockResolvedValue({ translatedText: 'done' });
  atomStore.set(messageTranslationsAtom, {});
  atomStore.set(translationStateAtom, {});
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

it('converts the language code of Indonesian for the server and back', async () => {
  post.mockResolvedValueOnce({ translatedText: 'Halo', targetLang: 'id' });
  const translation = await translateText({ text: 'Hi', targetLang: 'ind' });
  expect(post).toHaveBeenCalledWith('/v1/translate/tool', { text: 'Hi', targetLang: 'id' });
  expect(translation).toEqual({ translatedText: 'Halo', targetLang: 'ind' });
  await expect(translateText({ text: ' \n', targetLang: 'en' })).rejects.toThrow('文本内容为空');
  expect(post).toHaveBeenCalledTimes(1);
});

it('keeps the previous translation and reports an error when a new request fails', async () => {
  await executeTranslate('m', 'A text', 'ja');
  expect(getTranslation('m')).toBe('done');
  post.mockRejectedValueOnce(new Error('Down'));
  const running = executeTranslate('m', 'A text', 'ko');
  expect(atomStore.get(translationStateAtom)).toEqual({ m: 'loading' });
  await running;
  expect(atomStore.get(translationStateAtom)).toEqual({ m: 'error' });
  expect(getTranslation('m')).toBe('done');
});

it('drops the translation of a text that was changed during the request', async () => {
  let respond!: (translation: object) => void;
  post.mockReturnValueOnce(new Promise((resolve) => (respond = resolve)));
  const old = executeTranslate('m', 'Old words', 'ja');
  clearTranslation('m');
  const running = executeTranslate('m', 'New words', 'ja');
  respond({ translatedText: 'old' });
  await Promise.all([old, running]);
  expect(getTranslation('m')).toBe('done');
  expect(atomStore.get(translationStateAtom)).toEqual({});
});

it('drops the result of a request if the text turns out to need no translation meanwhile', async () => {
  const running = executeTranslate('m', 'A text', 'ja');
  setDirectTranslation('m', 'A text');
  await running;
  expect(getTranslation('m')).toBe('A text');
  expect(atomStore.get(translationStateAtom)).toEqual({});
});

it('drops a translation that arrives after the session has ended', async () => {
  const running = executeTranslate('m', 'A text', 'ja');
  abortAllRunningTasksOfSession();
  await running;
  expect(getTranslation('m')).toBeUndefined();
  // The loading state must be removed, or the next user would see an endless loading indicator.
  expect(atomStore.get(translationStateAtom)).toEqual({});
});

it('removes the oldest translations once there are too many', () => {
  for (let i = 0; i < 500; i++) setDirectTranslation(`m${i}`, 'text');
  setDirectTranslation('m0', 'new text');
  expect(Object.keys(atomStore.get(messageTranslationsAtom))).toHaveLength(500);
  setDirectTranslation('m500', 'text');
  expect(Object.keys(atomStore.get(messageTranslationsAtom))).toHaveLength(100);
  expect(getTranslation('m0')).toBe('new text');
});

describe('automatic translation', () => {
  const english = 'The weather is lovely today, is it not?';
  const toContent = (text: string, type = 'text') => JSON.stringify({ type, content: text });
  const byMessage = { detectSourceLanguage: true };
  type Message = Parameters<typeof autoTranslate>[0];
  const cases: [string, Partial<Message>, AutoTranslateOptions, boolean][] = [
    ['translates a role that writes in another language', {}, { roleLanguage: 'ja' }, true],
    [
      "skips a role whose language is the user's, without detecting the language of the text",
      {},
      { roleLanguage: 'en' },
      false,
    ],
    ['translates voice messages', { content: toContent('嗯', 'voice_message') }, {}, true],
    ['skips stickers', { content: '{"type":"sticker","id":"a","name":"b"}' }, {}, false],
    ['skips content that is not JSON', { content: english }, {}, false],
    ['skips messages of the user', { role: 'user' }, { roleLanguage: 'ja' }, false],
    ["skips a text that is detected to be in the user's language", {}, byMessage, false],
    [
      'translates a text that is too short for detection',
      { content: toContent('Hi there') },
      byMessage,
      true,
    ],
  ];

  test.each(cases)('%s', async (_, message, options, isTranslated) => {
    atomStore.set(configAtom, {
      ...DEFAULT_CHAT_CONFIG,
      autoTranslate: true,
      translateLanguage: 'en',
    });
    autoTranslate({ id: 'm', role: 'assistant', content: toContent(english), ...message }, options);
    autoTranslate({ id: 'm', role: 'assistant', content: toContent(english), ...message }, options);
    expect(post).toHaveBeenCalledTimes(isTranslated ? 1 : 0);
  });

  test('translates nothing if the stored settings have no target language', () => {
    const { translateLanguage: _, ...oldSettings } = DEFAULT_CHAT_CONFIG;
    atomStore.set(configAtom, {
      ...oldSettings,
      autoTranslate: true,
    } as typeof DEFAULT_CHAT_CONFIG);
    autoTranslate({ id: 'm', role: 'assistant', content: toContent('嗯') });
    expect(post).not.toHaveBeenCalled();
  });
});
