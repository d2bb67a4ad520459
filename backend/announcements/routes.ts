import type { AnnouncementRecord } from '@/roles/official';
import { createAuthenticatedRoute } from '../http/route';
import type { Route } from '../http/route';
import type { Locale } from '../http/texts';

interface Announcement {
  id: string;
  sendTime: string;
  /** Names of images. The list of announcements only shows the first image. */
  pictures: [string, ...string[]];
  texts: Record<Locale, { title: string; detail: string }>;
}

/**
 * Creates this server's announcements. They contain every link format that the app supports:
 * markdown, HTML anchors and plain URLs.
 */
const createAnnouncements = (origin: string): Announcement[] => [
  {
    id: 'welcome',
    sendTime: '2026-09-01T09:00:00Z',
    pictures: ['welcome'],
    texts: {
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
      id: {
        title: 'Selamat datang di Ombrin',
        detail:
          'Beberapa karakter sudah menunggu di daftar obrolanmu. Sapa salah satu dari mereka, atau buat karaktermu sendiri dengan tombol plus. Mereka mengingat apa yang kamu ceritakan, jadi santai saja.',
      },
      ja: {
        title: 'Ombrin へようこそ',
        detail:
          'チャット一覧では、もう何人かのキャラクターがあなたを待っています。誰かに話しかけてみるか、プラスボタンで自分だけのキャラクターを作ってみましょう。話したことは覚えていてくれるので、ゆっくりどうぞ。',
      },
      ko: {
        title: 'Ombrin에 오신 것을 환영합니다',
        detail:
          '채팅 목록에서 벌써 몇몇 캐릭터가 기다리고 있어요. 먼저 인사를 건네거나 더하기 버튼으로 나만의 캐릭터를 만들어 보세요. 들려준 이야기는 모두 기억하니 천천히 이야기 나눠 보세요.',
      },
    },
  },
  {
    id: 'ways-to-talk',
    sendTime: '2026-09-08T09:00:00Z',
    pictures: ['talk'],
    texts: {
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
      id: {
        title: 'Lebih banyak cara mengobrol',
        detail:
          'Tahan mikrofon untuk berbicara, kirim foto, pilih stiker, atau ketuk dua kali gambar karakter untuk mencoleknya. Karakter juga bisa menulis lebih dulu. Kamu bisa mengatur seberapa sering di pengaturan.',
      },
      ja: {
        title: '会話の楽しみ方が増えました',
        detail:
          'マイクを長押しして話す、写真を送る、スタンプを選ぶ、アイコンをダブルタップしてつつく。いろいろな方法で話せます。キャラクターから先にメッセージが届くこともあり、頻度は設定で変えられます。',
      },
      ko: {
        title: '더 다양해진 대화 방법',
        detail:
          '마이크를 길게 눌러 말하고, 사진을 보내고, 스티커를 고르고, 캐릭터의 사진을 두 번 탭해 콕 찔러 보세요. 캐릭터가 먼저 말을 걸기도 하며, 얼마나 자주 할지는 설정에서 바꿀 수 있어요.',
      },
    },
  },
  {
    id: 'share-a-smile',
    sendTime: '2026-09-15T09:00:00Z',
    pictures: ['stars', 'welcome', 'talk'],
    texts: {
      en: {
        title: 'Share what made you smile',
        detail: `Has a character said something too good to keep to yourself? Read [how to share](${origin}/en/share) and show it to your friends.\n\nThe clouds in the sticker store were drawn by <a href="${origin}/sticker-artists/little-cloud">Little Cloud</a>. What happens to your words is written at ${origin}/privacy.`,
      },
      'zh-TW': {
        title: '把會心一笑分享出去',
        detail: `角色說了一句讓你捨不得獨享的話嗎？看看[分享規則](${origin}/en/share)，和朋友一起笑吧。\n\n貼圖商店裡的雲朵出自<a href="${origin}/sticker-artists/little-cloud">小雲朵</a>之手。你寫下的內容會如何處理，請見 ${origin}/privacy 。`,
      },
      id: {
        title: 'Bagikan yang membuatmu tersenyum',
        detail: `Ada ucapan karakter yang terlalu bagus untuk disimpan sendiri? Baca [cara membagikannya](${origin}/en/share) dan tunjukkan kepada teman-temanmu.\n\nAwan di toko stiker digambar oleh <a href="${origin}/sticker-artists/little-cloud">Little Cloud</a>. Apa yang terjadi dengan kata-katamu tertulis di ${origin}/privacy.`,
      },
      ja: {
        title: '思わず笑顔になった一言をシェア',
        detail: `ひとり占めするにはもったいない一言はありましたか？[シェアの方法](${origin}/en/share)を読んで、友だちにも見せてあげましょう。\n\nスタンプショップの雲は<a href="${origin}/sticker-artists/little-cloud">Little Cloud</a>が描きました。あなたの言葉がどう扱われるかは ${origin}/privacy をご覧ください。`,
      },
      ko: {
        title: '미소 짓게 한 순간을 나눠요',
        detail: `혼자만 알기 아까운 캐릭터의 한마디가 있었나요? [공유 방법](${origin}/en/share)을 읽고 친구들에게 보여 주세요.\n\n스티커 상점의 구름은 <a href="${origin}/sticker-artists/little-cloud">Little Cloud</a>가 그렸어요. 내가 쓴 말이 어떻게 처리되는지는 ${origin}/privacy 에서 볼 수 있어요.`,
      },
    },
  },
];

export const createAnnouncementRoutes = (): Route[] => [
  createAuthenticatedRoute('GET', '/v1/announcements/all', ({ locale, origin }) => ({
    announcements: createAnnouncements(origin).map(
      ({ id, sendTime, pictures, texts }): AnnouncementRecord => ({
        id,
        sendTime,
        ...texts[locale],
        listImageUrl: `${origin}/storage/demo/notice-${pictures[0]}.jpg`,
        detailImageUrls: pictures.map((name) => `${origin}/storage/demo/notice-${name}-page.jpg`),
      }),
    ),
  })),
];
