import type { RemoteConfig } from '@/core/remote-config';

/**
 * The sticker store. Roles choose stickers by name, and names with a feeling in them also match
 * when a role asks for something similar.
 */
export const stickerCategories = [
  {
    id: 'mochi',
    name: 'Mochi',
    cover: 'sticker-happy.png',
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
];

/** The form in which the remote configuration hands the store to the app. */
export const toStickerStore = (origin: string): RemoteConfig['stickersManager'] => ({
  categories: stickerCategories.map(({ id, name, cover, stickers }) => ({
    id,
    name,
    image: `${origin}/storage/demo/${cover}`,
    author: { name: 'Ombrin', link: '' },
    stickers: stickers.map(({ picture, ...sticker }) => ({
      ...sticker,
      image: `${origin}/storage/demo/${picture}`,
    })),
  })),
});
