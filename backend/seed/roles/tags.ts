import type { Locale } from '../../http/texts';
import type { Person } from './role';

/** What a published role is about, in a word or two. */
export const tags: Record<Locale, Record<Person, string[]>> = {
  en: {
    noa: ['Plants', 'Gentle'],
    elias: ['Night radio', 'Good listener'],
    mika: ['Bakery', 'Cheerful'],
    theo: ['Animals', 'Few words'],
    kit: ['Stars', 'Curious'],
    ada: ['Adventure', 'Airship'],
    wren: ['Clocks', 'Wise'],
  },
  'zh-TW': {
    noa: ['植物', '溫柔'],
    elias: ['深夜電台', '傾聽者'],
    mika: ['烘焙坊', '開朗'],
    theo: ['動物', '話不多'],
    kit: ['星空', '好奇'],
    ada: ['冒險', '飛船'],
    wren: ['鐘錶', '睿智'],
  },
  ja: {
    noa: ['植物', '穏やか'],
    elias: ['深夜ラジオ', '聞き上手'],
    mika: ['パン屋', '明るい'],
    theo: ['動物', '口数少なめ'],
    kit: ['星空', '好奇心'],
    ada: ['冒険', '飛行船'],
    wren: ['時計', '物知り'],
  },
  ko: {
    noa: ['식물', '다정함'],
    elias: ['심야 라디오', '잘 들어 줌'],
    mika: ['빵집', '쾌활함'],
    theo: ['동물', '과묵함'],
    kit: ['별', '호기심'],
    ada: ['모험', '비행선'],
    wren: ['시계', '지혜로움'],
  },
  id: {
    noa: ['Tanaman', 'Lembut'],
    elias: ['Radio malam', 'Pendengar baik'],
    mika: ['Toko roti', 'Ceria'],
    theo: ['Hewan', 'Pendiam'],
    kit: ['Bintang', 'Penasaran'],
    ada: ['Petualangan', 'Kapal udara'],
    wren: ['Jam', 'Bijak'],
  },
};
