import type { AnnouncementRecord } from '@/roles/official';
import { userRoute } from '../http/route';
import type { Route } from '../http/route';

interface Announcement {
  id: string;
  sendTime: string;
  picture: string;
  en: { title: string; detail: string };
  'zh-TW': { title: string; detail: string };
}

const announcements: Announcement[] = [
  {
    id: 'welcome',
    sendTime: '2026-09-01T09:00:00Z',
    picture: 'notice-welcome.jpg',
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
    picture: 'notice-talk.jpg',
    en: {
      title: 'More ways to talk',
      detail:
        'Hold the microphone to speak, send a photo, pick a sticker, or double-tap a message to give a little nudge. Characters may write first too. You can change how often in the settings.',
    },
    'zh-TW': {
      title: '聊天的更多方式',
      detail:
        '按住麥克風說話、傳一張照片、挑一張貼圖，或點兩下訊息拍一拍對方。角色偶爾也會主動找你，頻率可以在設定裡調整。',
    },
  },
];

export const announcementRoutes = (): Route[] => [
  userRoute('GET', '/v1/announcements/all', ({ locale, origin }) => ({
    announcements: announcements.map(({ id, sendTime, picture, ...texts }): AnnouncementRecord => {
      const image = `${origin}/storage/demo/${picture}`;
      return {
        id,
        sendTime,
        ...texts[locale === 'zh-TW' ? 'zh-TW' : 'en'],
        listImageUrl: image,
        detailImageUrls: [image],
      };
    }),
  })),
];
