import type { AppLanguage } from '@/core/i18n';
import type { RemoteConfig } from '@/core/remote-config';
import { settings } from '@/platform/settings';

export type SocialPostRewardTextsByLanguage = RemoteConfig['incentiveActivity'];
export type IncentiveActivity = NonNullable<SocialPostRewardTextsByLanguage[AppLanguage]>;

/**
 * For each language: the title, the three parts of the content, and the label of the button. The
 * second part of the content is coloured.
 */
const SOCIAL_POST_REWARD_TEXTS: Record<AppLanguage, [string, [string, string, string], string]> = {
  'zh-TW': [
    '發抖音/小紅書領 Pirra',
    ['截圖你在 ombrin 有趣的聊天記錄', '添加 #ombrin', ' 發佈小紅書筆記，即可獲得Pirra!'],
    '查看發佈規則',
  ],
  en: [
    'Post on Douyin/XiaoHongShu to earn Pirra',
    [
      'Screenshot your fun chats in ombrin',
      'add #ombrin',
      ' Post a Xiaohongshu note to get Pirra!',
    ],
    'View posting rules',
  ],
  ind: [
    'Posting di Douyin/Xiaohongshu untuk mendapatkan Pirra',
    [
      'Tangkapan layar obrolan seru Anda di ombrin',
      'tambahkan #ombrin',
      ' Posting catatan Xiaohongshu untuk mendapatkan Pirra!',
    ],
    'Lihat aturan posting',
  ],
  ja: [
    'ドウイン/小红书でPirraを獲得',
    [
      'ombrin の面白いチャット記録をスクリーンショット',
      '#ombrin を追加',
      ' 小红书のノートを投稿するとPirra!',
    ],
    '投稿ルールを確認',
  ],
  ko: [
    '도우인/소홍서에서 Pirra 획득',
    [
      'ombrin의 재미있는 채팅 기록을 스크린샷',
      '#ombrin 추가',
      ' 소홍서 노트를 게시하여 Pirra를 얻습니다!',
    ],
    '게시 규칙 확인',
  ],
};

/**
 * Returns the built-in texts of the panel that offers Pirra (the app's currency) for posts about
 * the app. They are shown while the remote configuration contains no texts.
 */
export function getDefaultSocialPostRewardTexts(language: AppLanguage, primary: string) {
  const [title, [first, coloredText, last], btnText] = SOCIAL_POST_REWARD_TEXTS[language];
  return {
    title,
    content: `${first}\n{{${primary}:${coloredText}}}${last}`,
    btnText,
    trackId: 'regular_post',
    btnLink: `${settings.siteUrl}/en/share/`,
  };
}
