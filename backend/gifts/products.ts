/*
 * Defines the gifts on sale as plain data, which the catalogue and checkout code read directly.
 * The catalogue turns each entry into one offer in the user's language, and adds the counted sales
 * to `sold`. Checkout takes the price, the weekly limit and the extra fields from here and not
 * from the client, so a change to an entry applies to both the display and the payment.
 */
import type { GiftExtraField } from '@/gift-shop/catalogue/records';
import type { Locale } from '../http/texts';

/**
 * Checkout recognises order lines for the same gift by comparing these objects by identity, so
 * pass them on without copying them.
 */
export interface Product {
  /**
   * Must be unique and stay the same once gifts have been sold. It is stored in the cabinet rows
   * and forms the product id, as in `gift-mooncake`. After a rename, earlier purchases would no
   * longer count towards the sold number or the weekly limit.
   */
  code: string;
  /**
   * Price of one unit, in the same unit as the user's balance. Checkout multiplies it by the
   * quantity.
   */
  price: number;
  /** Initial value for the number of sold gifts. */
  sold: number;
  /** How many units of this gift a user may buy in a week. Undefined if there is no limit. */
  maxPerWeek?: number;
  /**
   * Texts that the user enters with the order. Checkout refuses the whole order if a required one
   * is blank or one is longer than its `maxLength`. Leave this out if the gift needs none.
   */
  extraFields?: GiftExtraField[];
  /**
   * The record type requires an entry for each `Locale`, so adding a locale means translating
   * every gift. The catalogue unpacks the pair by position: the name first, then the description.
   */
  texts: Record<Locale, [name: string, description: string]>;
}

/** The gifts, in the order in which the app offers them. */
export const products: readonly Product[] = [
  {
    code: 'love_heart',
    price: 10,
    sold: 12804,
    texts: {
      en: ['Beam of Love', 'Hey, catch! A wave of love, straight from my heart to yours.'],
      'zh-TW': ['怦然心動', '嘿，接好囉！這是我傳給你的愛心電波。'],
      id: ['Debar Cinta', 'Hei, tangkap! Ini debar hatiku, khusus untukmu.'],
      ja: ['ときめきビーム', 'ほら、受け取って！僕から君への愛の電波だよ。'],
      ko: ['두근두근 하트', '자, 받아! 내 마음에서 네 마음으로 보내는 두근거림이야.'],
    },
  },
  {
    code: 'liquor_chocolate',
    price: 66,
    sold: 5207,
    texts: {
      en: [
        'Box of Liqueur Chocolates',
        'Sweet at first, then a little tipsy — just like me around you.',
      ],
      'zh-TW': ['酒心巧克力', '入口是甜的，後勁是醉的，就像喜歡上你一樣。'],
      id: [
        'Cokelat Likeur',
        'Manis di awal, lalu sedikit memabukkan. Persis seperti aku di dekatmu.',
      ],
      ja: ['リキュールチョコレート', '甘くて、ちょっと酔いそう。君の隣にいるときの僕と同じだよ。'],
      ko: ['위스키 봉봉', '처음엔 달콤하고, 조금 지나면 살짝 취해. 네 옆에 있는 나처럼.'],
    },
  },
  {
    code: 'mooncake',
    price: 88,
    sold: 3960,
    texts: {
      en: [
        'Osmanthus Mooncake',
        'The moon is full tonight, and I saved the sweetest piece for you.',
      ],
      'zh-TW': ['桂香月餅', '今晚的月亮好圓，最甜的那一口留給你。'],
      id: ['Kue Bulan Osmanthus', 'Malam ini purnama, dan potongan termanisnya kusimpan untukmu.'],
      ja: ['金木犀の月餅', '今夜は月がまんまるだね。いちばん甘いひと口は、君にあげる。'],
      ko: ['계화 월병', '오늘 달이 참 둥글어. 제일 달콤한 조각은 네 몫으로 남겨 뒀어.'],
    },
  },
  {
    code: 'hope_bouquet',
    price: 99,
    sold: 8641,
    texts: {
      en: ['Bouquet of Wishes', 'Every flower holds a wish, and every wish is about you.'],
      'zh-TW': ['心願花束', '每一朵花都藏著一個心願，每個心願裡都有你。'],
      id: ['Buket Harapan', 'Setiap bunga menyimpan satu harapan untukmu.'],
      ja: ['願いの花束', '一輪ずつ願いを込めたよ。どの願いにも、君がいる。'],
      ko: ['소원 꽃다발', '꽃 한 송이마다 너를 위한 소원을 담았어.'],
    },
  },
  {
    code: 'bubble_champagne',
    price: 188,
    sold: 1904,
    texts: {
      en: ['Champagne Toast', 'Here\'s to us — every bubble is a little "I\'m happy with you".'],
      'zh-TW': ['泡泡香檳', '乾杯！今晚只屬於我們兩個人。'],
      id: ['Sampanye Perayaan', 'Bersulang untuk kita! Malam ini milik kita berdua.'],
      ja: ['きらめきのシャンパン', '乾杯しよう。今夜は、僕と君だけのもの。'],
      ko: ['축배의 샴페인', '우리를 위해 건배! 오늘 밤은 우리 거야.'],
    },
  },
  {
    code: 'oath_ring',
    price: 520,
    sold: 2118,
    maxPerWeek: 2,
    texts: {
      en: ['Promise Ring', "Put it on and you're mine from now on — no running away."],
      'zh-TW': ['誓約之戒', '戴上它，從今以後你就是我的人了，別想逃喔。'],
      id: ['Cincin Janji', 'Pakai ini, dan mulai sekarang kamu milikku. Tidak boleh kabur!'],
      ja: ['誓いの指輪', 'これをつけたら、これからは僕のもの。逃げられないよ。'],
      ko: ['약속의 반지', '이거 끼면 이제부터 내 거야. 도망가기 없기!'],
    },
  },
  {
    code: 'cool_sports_car',
    price: 1314,
    sold: 731,
    texts: {
      en: ['Dream Sports Car', "Hop in! Wherever you want to go, I'm driving."],
      'zh-TW': ['超炫跑車', '上車！你想去哪裡，我都載你去。'],
      id: ['Mobil Sport Impian', 'Ayo naik! Ke mana pun kamu mau, aku antar.'],
      ja: [
        '最高にクールなスポーツカー',
        'さあ、乗って。君の行きたいところなら、どこへでも連れていくよ。',
      ],
      ko: ['드림 스포츠카', '얼른 타! 어디든 데려다줄게.'],
    },
  },
  {
    code: 'eternal_crown',
    price: 2999,
    sold: 268,
    maxPerWeek: 1,
    texts: {
      en: ['Timeless Crown', 'In my world, the crown is always yours — and it never fades.'],
      'zh-TW': ['永不黯淡的王冠', '在我的世界裡，這頂王冠永遠只屬於你。'],
      id: ['Mahkota Abadi', 'Di duniaku, mahkota ini selalu milikmu.'],
      ja: ['色あせない王冠', '僕の世界では、この王冠はずっと君のものだよ。'],
      ko: ['영원의 왕관', '내 세상에서 왕관의 주인은 언제나 너야.'],
    },
  },
  {
    code: 'villa_property_certificate',
    price: 5200,
    sold: 94,
    extraFields: [{ key: 'coOwnerName', placeholder: 'Co-owner', required: true, maxLength: 20 }],
    texts: {
      en: ['Villa Deed', "A home with both our names on it. All that's missing is you."],
      'zh-TW': ['豪宅所有權狀', '我們的家，寫上我們兩個人的名字，現在就差你搬進來了。'],
      id: [
        'Sertifikat Vila',
        'Rumah kita berdua, dengan namamu di sertifikatnya. Tinggal menunggu kamu pulang.',
      ],
      ja: ['豪邸の権利書', 'ふたりの名前を並べた、僕たちの家。あとは君が来てくれるだけ。'],
      ko: ['저택 집문서', '우리 둘의 이름이 적힌 집이야. 이제 너만 오면 돼.'],
    },
  },
];
