/*
 * Holds the fixed catalogue of the style store and converts its entries to the format that the app
 * reads. Entries keep their texts as compact pairs of name and description, one pair for each
 * language. The store route filters the entries by `type` and only then passes them to
 * `toStoreItem`, whose result has no `type`. Nothing here changes at run time, so a new design
 * needs only a new entry, as long as the app can draw its code.
 */
import type { StoreItem } from '@/chat/style/storeItems';

/**
 * These codes become the keys of `locales` in the response without any conversion, so Indonesian
 * stays "ind" here. `texts` is a Record over this type, so the compiler demands a translation in
 * every item as soon as a language is added.
 */
type Language = 'en' | 'zh-TW' | 'ja' | 'ko' | 'ind';

/**
 * The internal form of an item. It differs from the `StoreItem` that the app gets: the texts are
 * pairs instead of objects, and `type` serves only to select items.
 */
interface CatalogueItem {
  /**
   * Links the item to the style that the app draws. The store test compares these codes with the
   * keys of the app's style tables, so a missing, misspelt or duplicate code fails there. The
   * item's id is derived from the code too, so renaming a code also changes the id. Do not read
   * the type from the prefix: "mid-autumn-festival" is a bubble style without the usual
   * "chat_bubble_".
   */
  code: string;
  /**
   * The store route compares this value exactly with the `type` in the query. A new kind of item
   * therefore needs a new value here, and the app must ask for the same string.
   */
  type: 'CHAT_BUBBLE_STYLE' | 'READ_MESSAGE_STYLE';
  /**
   * Omitted for items without tags, which then get an empty list in the response. At present only
   * the Mid-Autumn bubble has a tag.
   */
  tags?: string[];
  /**
   * The item's name and description in each language. If the item is a bubble style that the user
   * has just chosen, the prompt contains both texts, so that the role can comment on the style.
   */
  texts: Record<Language, [name: string, description: string]>;
}

/**
 * Designs for chat bubbles and for the tick on read messages, in the order in which the store shows
 * them.
 */
export const storeItems: readonly CatalogueItem[] = [
  {
    code: 'chat_bubble_caramel_bear',
    type: 'CHAT_BUBBLE_STYLE',
    texts: {
      en: ['Caramel Bear', 'Warm cream with caramel running down and a little bear on top'],
      'zh-TW': ['焦糖小熊', '溫暖的奶油色，焦糖緩緩流下，角落趴著一隻小熊'],
      ja: ['キャラメルベア', 'とろけるキャラメルに、ちょこんと小さなクマ'],
      ko: ['캐러멜 곰', '흘러내리는 캐러멜 위에 작은 곰이 앉아 있는 따뜻한 크림색'],
      ind: ['Beruang Karamel', 'Krim hangat dengan lelehan karamel dan beruang kecil di atasnya'],
    },
  },
  {
    code: 'chat_bubble_cat_bunny_starry',
    type: 'CHAT_BUBBLE_STYLE',
    texts: {
      en: ['Starry Cat & Bunny', 'A lilac cat and a pink bunny among small stars'],
      'zh-TW': ['星空貓兔', '淡紫色的小貓與粉紅色的小兔，身邊綴著星星'],
      ja: ['星空のネコとウサギ', 'ライラック色のネコとピンクのウサギ、そして小さな星'],
      ko: ['별빛 고양이와 토끼', '작은 별들 사이의 연보라 고양이와 분홍 토끼'],
      ind: [
        'Kucing & Kelinci Bintang',
        'Kucing ungu muda dan kelinci merah muda di antara bintang',
      ],
    },
  },
  {
    code: 'mid-autumn-festival',
    type: 'CHAT_BUBBLE_STYLE',
    tags: ['activity_limited'],
    texts: {
      en: ['Mid-Autumn', 'A moon rabbit, a red lantern and golden osmanthus'],
      'zh-TW': ['中秋佳節', '月中玉兔、紅燈籠與金色桂花'],
      ja: ['中秋の名月', '月のウサギ、赤い提灯、金色のキンモクセイ'],
      ko: ['한가위', '달 토끼와 붉은 등불, 금빛 계수나무꽃'],
      ind: ['Pertengahan Musim Gugur', 'Kelinci bulan, lampion merah, dan bunga osmanthus emas'],
    },
  },
  {
    code: 'chat_bubble_confession_comic_frame',
    type: 'CHAT_BUBBLE_STYLE',
    texts: {
      en: ['Comic Confession', 'A bold comic panel with a heart on its corner'],
      'zh-TW': ['漫畫告白', '粗線條的漫畫框，角上有一顆愛心'],
      ja: ['コミック告白', '太い線のコミック風フレームに、角のハート'],
      ko: ['만화 고백', '굵은 선의 만화 칸과 모서리의 하트'],
      ind: ['Pengakuan Komik', 'Panel komik bergaris tebal dengan hati di sudutnya'],
    },
  },
  {
    code: 'chat_bubble_cotton_puppy',
    type: 'CHAT_BUBBLE_STYLE',
    texts: {
      en: ['Cotton Puppy', 'As soft as cotton wool, with a puppy looking over the edge'],
      'zh-TW': ['棉花小狗', '像棉花一樣柔軟，小狗從邊上探出頭來'],
      ja: ['コットンパピー', '綿のようにふわふわ、端から子犬がのぞく'],
      ko: ['솜사탕 강아지', '솜처럼 폭신한 모서리 위로 강아지가 고개를 내민 모습'],
      ind: ['Anak Anjing Kapas', 'Selembut kapas, dengan anak anjing mengintip dari tepinya'],
    },
  },
  {
    code: 'chat_bubble_cherry_party',
    type: 'CHAT_BUBBLE_STYLE',
    texts: {
      en: ['Cherry Party', 'Pink icing, a pair of cherries and some confetti'],
      'zh-TW': ['櫻桃派對', '粉色糖霜、一對櫻桃和幾片彩紙'],
      ja: ['チェリーパーティー', 'ピンクのアイシングに、さくらんぼと紙吹雪'],
      ko: ['체리 파티', '분홍 아이싱과 체리 한 쌍, 그리고 색종이'],
      ind: ['Pesta Ceri', 'Lapisan gula merah muda, sepasang ceri, dan konfeti'],
    },
  },
  {
    code: 'chat_bubble_mint',
    type: 'CHAT_BUBBLE_STYLE',
    texts: {
      en: ['Mint', 'Cool green with a fresh sprig and drops of dew'],
      'zh-TW': ['薄荷', '清涼的綠色，一枝嫩葉與幾滴露珠'],
      ja: ['ミント', '涼しげな緑に、若葉と朝露'],
      ko: ['민트', '싱그러운 잎과 이슬이 맺힌 시원한 초록색'],
      ind: ['Mint', 'Hijau sejuk dengan setangkai daun segar dan tetes embun'],
    },
  },
  {
    code: 'chat_bubble_clear_sky',
    type: 'CHAT_BUBBLE_STYLE',
    texts: {
      en: ['Clear Sky', 'Blue sky, with the sun behind a small cloud'],
      'zh-TW': ['晴空', '藍天，太陽躲在一朵小雲後面'],
      ja: ['青空', '青い空と、小さな雲に隠れた太陽'],
      ko: ['맑은 하늘', '작은 구름 뒤로 해가 비치는 푸른 하늘'],
      ind: ['Langit Cerah', 'Langit biru dengan matahari di balik awan kecil'],
    },
  },
  {
    code: 'chat_bubble_vintage',
    type: 'CHAT_BUBBLE_STYLE',
    texts: {
      en: ['Vintage', 'An old paper label with a double line and brass studs'],
      'zh-TW': ['復古', '老式紙標籤，雙線框與黃銅鉚釘'],
      ja: ['ヴィンテージ', '二重線と真ちゅうの鋲がついた古い紙ラベル'],
      ko: ['빈티지', '두 줄 테두리와 황동 장식이 있는 오래된 종이 라벨'],
      ind: ['Vintage', 'Label kertas lama bergaris ganda dengan paku kuningan'],
    },
  },
  {
    code: 'chat_bubble_cream_gradient',
    type: 'CHAT_BUBBLE_STYLE',
    texts: {
      en: ['Cream Gradient', 'Pastel colours that melt into each other like ice cream'],
      'zh-TW': ['奶油漸層', '粉嫩的顏色像冰淇淋一樣慢慢融在一起'],
      ja: ['クリームグラデーション', 'アイスのように溶け合うパステルカラー'],
      ko: ['크림 그라데이션', '아이스크림처럼 서로 녹아드는 파스텔색'],
      ind: ['Gradasi Krim', 'Warna pastel yang menyatu lembut seperti es krim'],
    },
  },
  {
    code: 'chat_bubble_deep_sea_gradient',
    type: 'CHAT_BUBBLE_STYLE',
    texts: {
      en: ['Deep Sea', 'Violet that sinks into deep blue as you scroll'],
      'zh-TW': ['深海漸層', '隨著捲動，由紫色沉入深藍'],
      ja: ['深海', 'スクロールすると紫から深い青へ沈んでいく'],
      ko: ['심해', '스크롤할수록 보라에서 짙은 파랑으로 가라앉는 색'],
      ind: ['Laut Dalam', 'Ungu yang tenggelam menjadi biru tua saat digulir'],
    },
  },
  {
    code: 'read_style_hollow_circle',
    type: 'READ_MESSAGE_STYLE',
    texts: {
      en: ['Outline', 'A tick in a fine ring'],
      'zh-TW': ['空心圓', '細圓圈裡的勾'],
      ja: ['アウトライン', '細い輪の中のチェック'],
      ko: ['테두리', '가는 원 안의 체크'],
      ind: ['Garis Tepi', 'Centang dalam lingkaran tipis'],
    },
  },
  {
    code: 'read_style_filled_circle',
    type: 'READ_MESSAGE_STYLE',
    texts: {
      en: ['Blush', 'A white tick on a pink dot'],
      'zh-TW': ['粉嫩圓點', '粉色圓點上的白勾'],
      ja: ['ピンクドット', 'ピンクの丸に白いチェック'],
      ko: ['핑크 도트', '분홍 점 위의 하얀 체크'],
      ind: ['Titik Merah Muda', 'Centang putih pada titik merah muda'],
    },
  },
  {
    code: 'read_style_inline_check',
    type: 'READ_MESSAGE_STYLE',
    texts: {
      en: ['Inside', 'Time and ticks inside the bubble'],
      'zh-TW': ['氣泡內', '時間與雙勾在氣泡裡面'],
      ja: ['バブル内', '吹き出しの中に時刻とチェック'],
      ko: ['말풍선 안', '말풍선 안의 시간과 체크'],
      ind: ['Di Dalam', 'Waktu dan centang di dalam gelembung'],
    },
  },
  {
    code: 'read_style_sidebar_label',
    type: 'READ_MESSAGE_STYLE',
    texts: {
      en: ['Side Note', 'Plain words beside the bubble'],
      'zh-TW': ['側邊小字', '氣泡旁的簡單文字'],
      ja: ['サイドノート', '吹き出しの横に小さな文字'],
      ko: ['옆 글씨', '말풍선 옆의 담백한 글씨'],
      ind: ['Catatan Samping', 'Tulisan sederhana di samping gelembung'],
    },
  },
];

/**
 * Converts a catalogue entry to the app's format. The result depends on the entry alone, not on
 * the language of the request: it carries all translations, and the English texts also appear at
 * the top level. `type` is not copied, so callers must filter before they convert.
 */
export function toStoreItem({ code, tags = [], texts }: CatalogueItem): StoreItem {
  // Gives the pairs field names. For the mint bubble, `en: ['Mint', 'Cool green …']` becomes `en:
  // { name: 'Mint', description: 'Cool green …' }`. The order inside each pair matters, because
  // both parts are strings and the compiler would not notice a swap.
  const locales = Object.fromEntries(
    Object.entries(texts).map(([language, [name, description]]) => [
      language,
      { name, description },
    ]),
  );
  // Spreading `locales.en` puts the English `name` and `description` beside `id` and `code`. The
  // assertion holds because the type of `texts` requires English. The code "chat_bubble_mint"
  // gives the id "item-chat_bubble_mint".
  return { id: `item-${code}`, code, ...locales.en!, contentConfig: { locales, tags } };
}
