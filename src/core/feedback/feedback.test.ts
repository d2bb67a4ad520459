import { router } from 'expo-router';
import { settings } from '@/platform/settings';
import { apiClient } from '../api';
import { addSignInTokensToFeedbackUrl, getFeedbackUrl } from './feedbackUrl';
import { openFeedbackPage } from '.';

jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));
jest.mock('@/platform/toast', () => ({}));
jest.mock('@/platform/settings', () => ({
  settings: { apiUrls: {}, appId: 'app1', feedbackUrl: 'https://feedback.example' },
}));

test('the page gets new tokens, but the route does not contain them', async () => {
  jest
    .spyOn(apiClient, 'updateToken')
    .mockResolvedValue({ token: 'access-1', refreshToken: 'refresh-1' });
  openFeedbackPage({ tag: 'a & b' });

  expect(router.push).toHaveBeenCalledWith({
    pathname: '/webview',
    params: { url: expect.any(String), title: 'Feedback' },
  });
  const [{ params }] = jest.mocked(router.push).mock.calls[0] as unknown as [
    { params: { url: string } },
  ];
  const { url } = params;
  expect(url).not.toMatch(/access-1|refresh-1/);

  const page = new URL(await addSignInTokensToFeedbackUrl(url));
  expect(page.origin + page.pathname).toBe('https://feedback.example/feedback-next/app1');
  expect([...page.searchParams.keys()]).toEqual([
    'a_token',
    'r_token',
    'version',
    'deviceId',
    'attachedAttributes',
    'lang',
    'mainLang',
    'tag',
  ]);
  expect(Object.fromEntries(page.searchParams)).toMatchObject({
    a_token: 'access-1',
    r_token: 'refresh-1',
    lang: 'en',
    tag: 'a & b',
  });
  await expect(addSignInTokensToFeedbackUrl('https://other.example')).resolves.toBe(
    'https://other.example',
  );
});

test('a build without a configured feedback page opens the page of the backend of this tab', () => {
  Object.assign(settings, {
    feedbackUrl: '',
    feedbackUrlBeta: 'https://beta.example',
    apiUrls: { prod: 'https://api.example' },
  });
  // Another tab has switched to the beta server. This tab must still open the page of its own
  // server, because its tokens are valid only there.
  localStorage.setItem('apiEnv', 'beta');
  expect(getFeedbackUrl()).toMatch(/^https:\/\/api\.example\/feedback-next\/app1\?/);
});
