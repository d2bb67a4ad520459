import type { AnnouncementRecord } from '@/roles/official';
import { userRoute } from '../http/route';
import type { Route } from '../http/route';

interface Announcement {
  id: string;
  sendTime: string;
  /** The first one stands in the list too. */
  pictures: [string, ...string[]];
  en: { title: string; detail: string };
  'zh-TW': { title: string; detail: string };
}

/** Links take the three forms that the app knows: markdown, an anchor, and the bare address. */
const createAnnouncements = (origin: string): Announcement[] => [
  {
    id: 'welcome',
    sendTime: '2026-09-01T09:00:00Z',
    pictures: ['welcome'],
    en: {
      title: 'Welcome to Ombrin',
      detail:
        'A few characters are already waiting in your chats. Say hello to any of them, or make one of your own with the plus button. They remember what you tell them, so take your time.',
    },
    'zh-TW': {
      title: '歡迎來到 Ombrin',
      detail:
        '聊天列表裡已經有幾位角色在等你。先向其中一位打聲招呼，或按右上角的加號，創造一位專屬於你的角色。你說過的話，他們都會記得，慢慢聊吧。',
    },
  },
  {
    id: 'ways-to-talk',
    sendTime: '2026-09-08T09:00:00Z',
    pictures: ['talk'],
    en: {
      title: 'More ways to talk',
      detail:
        'Hold the microphone to speak, send a photo, pick a sticker, or double-tap a picture to give its character a little nudge. Characters may write first too. You can change how often in the settings.',
    },
    'zh-TW': {
      title: '聊天的更多方式',
      detail:
        '按住麥克風說話、傳一張照片、挑一張貼圖，或點兩下角色的頭像拍一拍對方。角色偶爾也會主動找你，頻率可以在設定裡調整。',
    },
  },
  {
    id: 'share-a-smile',
    sendTime: '2026-09-15T09:00:00Z',
    pictures: ['stars', 'welcome', 'talk'],
    en: {
      title: 'Share what made you smile',
      detail: `Has a character said something too good to keep to yourself? Read [how to share](${origin}/en/share) and show it to your friends.\n\nThe clouds in the sticker store were drawn by <a href="${origin}/sticker-artists/little-cloud">Little Cloud</a>. What happens to your words is written at ${origin}/privacy.`,
    },
    'zh-TW': {
      title: '把會心一笑分享出去',
      detail: `角色說了一句讓你捨不得獨享的話嗎？看看[分享規則](${origin}/en/share)，和朋友一起笑吧。\n\n貼圖商店裡的雲朵出自<a href="${origin}/sticker-artists/little-cloud">小雲朵</a>之手。你寫下的內容會如何處理，請見 ${origin}/privacy 。`,
    },
  },
];

export const announcementRoutes = (): Route[] => [
  userRoute('GET', '/v1/announcements/all', ({ locale, origin }) => ({
    announcements: createAnnouncements(origin).map(
      ({ id, sendTime, pictures, ...texts }): AnnouncementRecord => ({
        id,
        sendTime,
        ...texts[locale === 'zh-TW' ? 'zh-TW' : 'en'],
        listImageUrl: `${origin}/storage/demo/notice-${pictures[0]}.jpg`,
        detailImageUrls: pictures.map((name) => `${origin}/storage/demo/notice-${name}-page.jpg`),
      }),
    ),
  })),
];
