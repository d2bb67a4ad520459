import { i18n } from '../i18n';
import {
  channelFeatures,
  getDefaultContacts,
  getIncentiveActivity,
  getLatestVersion,
  getMinBalanceForVoice,
  getStickerConfigList,
  getSummaryPrompt,
  getTemplateRoleFilterTags,
  getTopicTags,
  getVoiceDisplayName,
  getVoiceList,
  type RemoteConfig,
} from './index';

// Replace the dynamic import, because the test runner does not support it.
jest.mock('./loadBuiltInConfig', () => ({
  loadBuiltInConfig: async () => jest.requireActual<object>('./builtIn'),
}));

allowLogs('status 502');

/**
 * Simulates the service for the remote configuration. The service returns `values`, or an error if
 * `values` is null.
 */
function serve(values: { [K in keyof RemoteConfig]?: unknown } | null): void {
  global.fetch = jest.fn(async (_url: string, { body }: RequestInit) => {
    if (!values) return { ok: false, status: 502, json: async () => ({}) };
    const { keys } = JSON.parse(body as string) as { keys: (keyof RemoteConfig)[] };
    return { ok: true, json: async () => ({ data: { [keys[0]!]: values[keys[0]!] } }) };
  }) as unknown as typeof fetch;
}

it.each<[string, object | null, RegExp]>([
  ['ind', { id: 'Ringkas', en: 'Shorten' }, /^Ringkas$/],
  ['ja', { en: 'Shorten', summaryPrompt: 'Any language' }, /^Any language$/],
  ['ko', { en: 'Shorten' }, /요약 도우미/],
  ['ind', null, /asisten perangkum/],
])(
  'returns the summary prompt in the language "%s" for the values %j',
  async (language, summaryPrompt, expected) => {
    await i18n.changeLanguage(language);
    serve(summaryPrompt && { summaryPrompt });
    await expect(getSummaryPrompt()).resolves.toMatch(expected);
  },
);

it('uses the built-in values if the service fails', async () => {
  await i18n.changeLanguage('ind');
  serve(null);
  const roles = await getDefaultContacts();
  expect(roles.map(({ id, msgRange }) => [id, msgRange[1]])).toEqual([
    ['ai_105', 6],
    ['ai_106', 8],
    ['ai_107', 5],
    ['ai_108', 10],
    ['ai_109', 4],
  ]);
  const { male, female } = await getVoiceList();
  expect([...male, ...female].map(({ name }) => name)).toContain('Pop Style');
  await expect(getTopicTags()).resolves.toEqual([]);
  await expect(getMinBalanceForVoice()).resolves.toBe(0);
  await expect(getIncentiveActivity()).resolves.toEqual({});
  // These settings have no built-in values, so the getters must reject.
  await expect(getTemplateRoleFilterTags()).rejects.toThrow('502');
  await expect(getLatestVersion()).rejects.toThrow('502');
  await expect(getStickerConfigList()).rejects.toThrow('502');
});

it('returns the oldest allowed version with its description in the language of the app', async () => {
  await i18n.changeLanguage('ind');
  const description = { title: 'Baru', content: '', link: '' };
  serve({
    latestVersion: { android: '2.0.0', ios: '1.0.0', androidDescription: { id: description } },
  });
  await expect(getLatestVersion()).resolves.toEqual({ version: '2.0.0', description });
});

it.each([
  ['zh-TW', '溫暖'],
  ['ind', 'Warm'],
  ['ja', 'あたたか'],
])('returns the name of a voice in "%s"', (language, name) => {
  const voice = { name: '溫暖', en: { name: 'Warm' }, ja: { name: 'あたたか' }, 'zh-tw': [] };
  expect(getVoiceDisplayName(voice, language)).toBe(name);
});

it('offers sign-in with Google if the build has no channel', () => {
  expect(channelFeatures).toEqual({ emailLogin: false, googleLogin: true });
});
