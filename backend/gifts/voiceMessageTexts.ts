/*
 * Supplies the sentences that checkout stores with each gift and the cabinet later has spoken.
 * Checkout picks them in the buyer's locale at the time of the order, so later edits here do not
 * change gifts already given.
 */
import type { Locale } from '../http/texts';

/** Texts of the voice messages in which roles talk about a gift that they have received. */
const voiceMessageTexts: Record<Locale, string[]> = {
  en: [
    'I put it where I can see it. Every time I look up, I think of you.',
    "You didn't have to, you know. But I'm so glad that you did.",
    'I pretended to be calm just now. My heart was anything but.',
  ],
  'zh-TW': [
    '我把它放在一抬頭就看得見的地方，每看一眼，就想你一次。',
    '其實你不用送我什麼的。可是，我真的好開心。',
    '剛才我裝得很平靜，心裡卻早就亂成一團了。',
  ],
  id: [
    'Kutaruh di tempat yang selalu terlihat. Setiap kali melihatnya, aku ingat kamu.',
    'Kamu tidak perlu repot, tahu. Tapi aku senang sekali.',
    'Tadi aku pura-pura tenang. Padahal hatiku berdebar.',
  ],
  ja: [
    'いつも見えるところに置いたよ。見るたびに、君のことを思い出す。',
    '気を遣わなくてよかったのに。でも、本当にうれしい。',
    'さっきは平気なふりをしたけど、心臓はずっとどきどきしてた。',
  ],
  ko: [
    '늘 보이는 곳에 두었어. 볼 때마다 네 생각이 나.',
    '안 줘도 괜찮은데. 그래도 정말 기뻐.',
    '아까는 태연한 척했지만, 사실 심장이 막 뛰었어.',
  ],
};

/**
 * Wraps around the list: with three texts, index 4 gives 4 % 3 = 1, the second text. An empty list
 * would give an empty string.
 */
export const chooseVoiceMessageText = (locale: Locale, index: number): string =>
  voiceMessageTexts[locale][index % voiceMessageTexts[locale].length] ?? '';
