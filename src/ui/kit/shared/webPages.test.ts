import { router } from 'expo-router';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import { openLink, openWebView } from './webPages';

jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));
jest.mock('@/platform/toast', () => ({ toast: { error: jest.fn() } }));

const push = router.push as jest.Mock;
const openedUrl = (): string => push.mock.lastCall?.[0].params.url;

beforeEach(() => jest.clearAllMocks());

it.each(['https://example.com/a?b=1', 'HTTP://example.com'])('opens %s', (url) => {
  openLink(url, 'Title');
  expect(push).toHaveBeenCalledWith({ pathname: '/webview', params: { url, title: 'Title' } });
});

it.each([
  'javascript:alert(1)',
  'file:///data/secret',
  'intent://x#Intent;scheme=http://',
  'data:text/html,https://example.com',
  '',
])('refuses "%s" with a toast', (url) => {
  openLink(url, 'Title');
  expect(push).not.toHaveBeenCalled();
  expect(toast.error).toHaveBeenCalledTimes(1);
});

it.each([
  ['zh-TW', 'zh-tw'],
  ['ind', 'en'],
  ['ja', 'ja'],
])('opens the payment agreement for %s in %s', async (language, suffix) => {
  await i18n.changeLanguage(language);
  openWebView('charge');
  expect(openedUrl()).toMatch(new RegExp(`/payment-agreement-${suffix}$`));
  openWebView('privacy');
  expect(openedUrl()).toMatch(/\/privacy$/);
});
