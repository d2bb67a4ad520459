/*
 * Checks that the titles of AI jobs are recognised in both languages of the server, and that other
 * titles still reach `translateBillTitle`.
 */
import { i18n } from '@/core/i18n';
import firstPage from '@/locales/firstPage.json';
import { AI_USAGE_PAYMENT_TITLES, getLocalizedBillTitle } from './getLocalizedBillTitle';

test('the titles of AI jobs are translated, whether they were billed in English or Chinese', async () => {
  // Japanese is not among the languages that the lookup compares, so a job title returned
  // unchanged would fail the test.
  await i18n.changeLanguage('ja');
  const titles = ['Private chat - Send message', '群組 - 傳送訊息', '送礼物给 Mika', 'Elsewhere'];
  expect(titles.map((title) => getLocalizedBillTitle(title, i18n.t))).toEqual([
    '個別チャット - メッセージ送信',
    'グループ - メッセージ送信',
    i18n.t('送礼物给 {{name}}', { name: 'Mika' }),
    'Elsewhere',
  ]);
});

test('the first load of a browser includes the titles in all languages', () => {
  expect(Object.keys(firstPage['zh-TW'])).toEqual(expect.arrayContaining(AI_USAGE_PAYMENT_TITLES));
});
