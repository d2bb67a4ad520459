import { act, renderHook } from '@testing-library/react-native';
import { apiClient } from '@/core/api';
import { atomStore, configAtom } from '@/core/state';
import { useTranslate } from './useTranslate';

jest.mock('@/core/diagnostics', () => ({ logger: { error: jest.fn() } }));
const post = jest.spyOn(apiClient, 'post');

beforeEach(() => {
  post.mockReset().mockResolvedValue({ translatedText: 'Hello', targetLang: 'en' });
  atomStore.set(configAtom, (config) => ({ ...config, translateLanguage: 'en' }));
});

const start = (id: string, text?: string) => renderHook(() => useTranslate(id, text)).result;
const translate = (bubble: ReturnType<typeof start>) =>
  act(async () => bubble.current.onTranslate());

test.each([
  ['is translated if it is too short to detect its language', 'Good day', 1, 'Hello'],
  [
    'is not translated if it is in the target language already',
    'This is how I always wanted it to be',
    0,
    undefined,
  ],
  ['is not translated if it is missing', undefined, 0, ''],
])('a text %s', async (name, text, requests, translatedText = text) => {
  const bubble = start(name, text);
  await translate(bubble);
  expect(post).toHaveBeenCalledTimes(requests);
  expect(bubble.current.translatedText ?? '').toBe(translatedText);
  expect(bubble.current.isTranslated).toBe(Boolean(translatedText));
});

it('translates into the language of the app if the user has chosen none', async () => {
  atomStore.set(configAtom, (config) => ({ ...config, translateLanguage: '' }));
  await translate(start('none', '今天過得怎麼樣？我很想知道'));
  expect(post.mock.lastCall?.[1]).toMatchObject({ targetLang: 'en' });
});

it('can retry after a failure, and remove the translation', async () => {
  post.mockRejectedValueOnce(new Error('Network Error'));
  const bubble = start('m', '今天過得怎麼樣？我很想知道');
  await translate(bubble);
  expect(bubble.current).toMatchObject({ error: true, isTranslated: false });
  await translate(bubble);
  expect(bubble.current).toMatchObject({ error: false, isTranslated: true });
  act(() => bubble.current.onUnTranslate());
  expect(bubble.current).toMatchObject({ loading: false, error: false, isTranslated: false });
});
