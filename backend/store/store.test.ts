/*
 * Checks the store's catalogue against the styles that the app can draw, and checks how a
 * conversation's style settings are saved. Both tests share one backend but sign in as different
 * users.
 */
import { BUBBLE_CODE_TO_THEME } from '@/ui/bubbles/bubbleThemes';
import { READ_RECEIPT_CODE_TO_STYLE } from '@/ui/bubbles/readReceiptStyles';
import { startTestBackend } from '../testing/testBackend';
import type { TestBackend } from '../testing/testBackend';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.stop());

it('offers every style that the app can draw, in all languages', async () => {
  const anna = await backend.signIn('anna@example.com');
  // `type` is a ready-made piece of the query, so an empty string asks for all items.
  const getItems = async (type: string) =>
    (await anna.call('GET', `/v1/store/items?category=PERSONALIZATION${type}`)).body.items;
  // Sorted, because the catalogue's display order need not match the order of the app's tables.
  const getCodes = (items: { code: string }[]) => items.map(({ code }) => code).sort();
  expect(getCodes(await getItems('&type=CHAT_BUBBLE_STYLE'))).toEqual(
    Object.keys(BUBBLE_CODE_TO_THEME).sort(),
  );
  expect(getCodes(await getItems('&type=READ_MESSAGE_STYLE'))).toEqual(
    Object.keys(READ_RECEIPT_CODE_TO_STYLE).sort(),
  );
  const all = await getItems('');
  // 11 bubble styles and 4 read styles. Adjust this number when the catalogue grows.
  expect(all).toHaveLength(15);
  expect(Object.keys(all[0].contentConfig.locales).sort()).toEqual([
    'en',
    'ind',
    'ja',
    'ko',
    'zh-TW',
  ]);
});

it('accepts only complete colours, and keeps fields that an update omits', async () => {
  const ben = await backend.signIn('ben@example.com');
  const { body } = await ben.call('POST', '/v1/chat/sync/conversations/batch-import', {});
  const { cid } = body.results[0];
  const save = (changes: object) =>
    ben.call('PUT', '/v1/chat/conversations/preferences/personalization', { cid, ...changes });
  const saveColors = (color: string) => {
    const side = { backgroundColor: color, borderColor: color, textColor: color };
    return { customChatBubbleConfig: { leftBubble: side, rightBubble: side } };
  };
  expect((await save({ chatBubbleSource: 'CUSTOM', ...saveColors('#12aBef') })).status).toBe(200);
  // A colour name, a short form, a form with transparency and a CSS function: only "#" with six
  // digits passes.
  for (const color of ['red', '#fff', '#ffffff80', 'url(x)']) {
    expect((await save(saveColors(color))).status).toBe(400);
  }
  // Sends neither colours nor source, so the values below must come from the first save. They also
  // show that the rejected colours changed nothing.
  await save({ readStyleItemId: null });
  const details = await ben.call('GET', `/v1/chat/conversations/query/details?cid=${cid}`);
  expect(details.body).toMatchObject({
    chatBubbleSource: 'CUSTOM',
    ...saveColors('#12aBef'),
    readStyleItemId: null,
  });
});
