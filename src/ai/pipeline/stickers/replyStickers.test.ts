import { queryClient } from '@/core/query';
import { stickerShopQuery, userStickersQuery } from '../../stickers';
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
