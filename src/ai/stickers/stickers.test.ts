import { queryClient } from '@/core/query';
import { addStickerImages, getStickersForPrompt } from '../pipeline/stickers/replyStickers';
import { findEmotionallySimilarSticker } from './findEmotionallySimilarSticker';
import { getStickerCatalogue, stickerShopQuery, userStickersQuery } from './stickerSources';
import type { StickerItem } from './types';

const sticker = (id: string, name: string, fields: Partial<StickerItem> = {}): StickerItem => ({
  id,
  name,
  image: `${id}.png`,
  ...fields,
});
const createPackEntry = (id: string) => sticker(id, id, { source: 'official' });
const category = (id: string, ...stickers: StickerItem[]) => ({
  id,
  name: id,
  image: '',
  stickers: stickers as (StickerItem & { image: string })[],
});

beforeEach(() => {
  queryClient.setQueryData(userStickersQuery.queryKey, [
    sticker('own', '自定义_兴奋'),
    sticker('blank', '自定义_哈哈', { image: '' }),
    sticker('twin', '晚安'),
    createPackEntry('cats'),
    createPackEntry('gone'),
    createPackEntry('dogs'),
  ]);
  queryClient.setQueryData(stickerShopQuery.queryKey, {
    categories: [
      category('dogs', sticker('dog', '狗'), sticker('dog-twin', '晚安')),
      category('birds', sticker('bird', '鸟')),
      category('cats', sticker('cat', '委屈大哭')),
    ],
  });
});

it("shows the user's stickers first, then added packs in the user's order, and the store last", () => {
  const { shownCategories } = getStickerCatalogue();
  expect(shownCategories.map(({ id }) => id)).toEqual(['CUSTOM', 'cats', 'dogs', 'STORE']);
  expect(shownCategories[1]!.stickers[0]).toMatchObject({ category: 'cats', categoryId: 'cats' });
  expect(getStickersForPrompt().map(({ id }) => id)).toEqual([
    'own',
    'twin',
    'cats',
    'gone',
    'dogs',
    'cat',
    'dog',
    'dog-twin',
  ]);
});

it("shows only the store until the user's list is loaded", () => {
  queryClient.removeQueries({ queryKey: userStickersQuery.queryKey });
  expect(getStickerCatalogue().shownCategories.map(({ id }) => id)).toEqual(['STORE']);
  expect(getStickersForPrompt()).toEqual([]);
});

test.each([
  ['the sticker with the name, if name and id differ', { id: 'own', name: '狗' }, 'dog'],
  [
    'the sticker with the id, if several have the name',
    { id: 'dog-twin', name: '晚安' },
    'dog-twin',
  ],
  [
    'the first sticker with the name, if the id is unknown',
    { id: 'unknown', name: '晚安' },
    'twin',
  ],
  ['the sticker with the id, if the name is unknown', { id: 'dog', name: '小狗' }, 'dog'],
  ['a sticker with a similar emotion, if both are unknown', { id: 'x', name: '难过' }, 'cat'],
  ['a sad sticker for a negated word of joy', { id: 'x', name: '不开心' }, 'cat'],
  ['another sticker instead of one without an image', { id: 'blank', name: '自定义_哈哈' }, 'own'],
  ['no sticker from a pack that was not added', { id: 'bird', name: '鸟' }, undefined],
])('a role sends %s', async (_, query, id) => {
  const [action] = await addStickerImages([{ type: 'sticker', ...query }]);
  expect(action?.id).toBe(id);
  if (id) expect(action?.image).toBe(`${id}.png`);
});

it('chooses the sticker with the closest emotion, and a random one of several', () => {
  const names = ['自定义_兴奋', '自定义_哈哈', '生气', '自定义_大笑'];
  const stickers = names.map((name) => ({ name }));
  const choose = (text: string, random: number) =>
    findEmotionallySimilarSticker(text, stickers, () => random)?.name;
  expect([0, 0.5, 1].map((random) => choose('开心大笑', random))).toEqual([
    '自定义_哈哈',
    '自定义_大笑',
    '自定义_大笑',
  ]);
  expect(choose('激动', 0)).toBe('自定义_兴奋');
  expect(choose('自定义_猫', 0)).toBeUndefined();
});
