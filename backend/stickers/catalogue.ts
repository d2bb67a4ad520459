import type { RemoteConfig } from '@/core/remote-config';

/**
 * The categories of the sticker store. The name of each sticker should express a feeling: if a role
 * chooses a sticker that does not exist, the app sends one with a similar feeling.
 */
export const stickerCategories = [
  {
    id: 'mochi',
    name: 'Mochi',
    cover: 'cover-mochi.png',
    author: { name: 'Ombrin', page: '' },
    isGift: true,
    stickers: [
      { id: 'mochi-happy', name: '開心大笑', picture: 'sticker-happy.png' },
      { id: 'mochi-love', name: '愛你抱抱', picture: 'sticker-love.png' },
      { id: 'mochi-shy', name: '害羞臉紅', picture: 'sticker-shy.png' },
      { id: 'mochi-sad', name: '委屈大哭', picture: 'sticker-sad.png' },
      { id: 'mochi-angry', name: '生氣鼓臉', picture: 'sticker-angry.png' },
      { id: 'mochi-surprised', name: '驚訝', picture: 'sticker-surprised.png' },
      { id: 'mochi-calm', name: '無奈嘆氣', picture: 'sticker-calm.png' },
      { id: 'mochi-sleepy', name: '晚安', picture: 'sticker-sleepy.png' },
    ],
  },
  {
    id: 'little-cloud',
    name: 'Little Cloud',
    cover: 'cover-cloud.png',
    author: { name: 'Ombrin Studio', page: '/sticker-artists/little-cloud' },
    isGift: false,
    stickers: [
      { id: 'cloud-happy', name: '晴天開心', picture: 'cloud-happy.png' },
      { id: 'cloud-love', name: '雲朵抱抱', picture: 'cloud-love.png' },
      { id: 'cloud-shy', name: '雲朵害羞', picture: 'cloud-shy.png' },
      { id: 'cloud-sad', name: '下雨難過', picture: 'cloud-sad.png' },
      { id: 'cloud-angry', name: '打雷生氣', picture: 'cloud-angry.png' },
      { id: 'cloud-surprised', name: '閃電驚訝', picture: 'cloud-surprised.png' },
      { id: 'cloud-calm', name: '微風冷靜', picture: 'cloud-calm.png' },
      { id: 'cloud-sleepy', name: '雲朵晚安', picture: 'cloud-sleepy.png' },
    ],
  },
];

/** The sticker categories that every new account gets as a gift. */
export const giftedStickerCategories = stickerCategories.filter(({ isGift }) => isGift);

/** Returns the sticker store in the format of the app's remote configuration. */
export const createStickerStoreConfig = (origin: string): RemoteConfig['stickersManager'] => ({
  categories: stickerCategories.map(({ id, name, cover, author, stickers }) => ({
    id,
    name,
    image: `${origin}/storage/demo/${cover}`,
    author: { name: author.name, link: author.page && `${origin}${author.page}` },
    stickers: stickers.map(({ picture, ...sticker }) => ({
      ...sticker,
      image: `${origin}/storage/demo/${picture}`,
    })),
  })),
});
