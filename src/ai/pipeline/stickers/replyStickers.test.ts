import { queryClient } from '@/core/query';
import { stickerShopQuery, userStickersQuery, type StickerItem } from '../../stickers';
import { getStickerList } from '../../stickers/stickerApi';
import { addStickerImages } from './replyStickers';

jest.mock('../../stickers/stickerApi', () => ({ getStickerList: jest.fn() }));

const cat = { id: 'cat', name: 'Cat', image: 'cat.png' };
const resolveCat = () => addStickerImages([{ type: 'sticker', id: 'cat', name: 'Cat' }]);

it('waits for the stickers only if none are cached', async () => {
  queryClient.setQueryData(stickerShopQuery.queryKey, { categories: [] });
  jest.mocked(getStickerList).mockResolvedValueOnce([cat]);
  expect(await resolveCat()).toMatchObject([cat]);

  queryClient.setQueryData(userStickersQuery.queryKey, [cat], { updatedAt: 1 });
  jest.mocked(getStickerList).mockReturnValueOnce(new Promise(() => undefined));
  expect(await resolveCat()).toMatchObject([cat]);
  expect(getStickerList).toHaveBeenCalledTimes(2);
});

it("waits for the user's stickers, even if the sticker store has failed before", async () => {
  expectLogs('Failed to load stickers');
  queryClient.clear();
  jest.spyOn(stickerShopQuery, 'queryFn').mockRejectedValueOnce(new Error('Network Error'));
  const loading = new Promise<StickerItem[]>((resolve) => setTimeout(resolve, 10, [cat]));
  jest.mocked(getStickerList).mockReturnValueOnce(loading);
  expect(await resolveCat()).toMatchObject([cat]);
});
