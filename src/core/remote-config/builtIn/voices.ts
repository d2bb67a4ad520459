import { settings } from '@/platform/settings';
import type { Voice, VoiceList } from '../types';

type VoiceLabel = [name: string, description: string];
type VoiceRow = [id: string, zhTW: VoiceLabel, en: VoiceLabel, ja: VoiceLabel, ko: VoiceLabel];

const MALE_VOICES: VoiceRow[] = [
  [
    'm001',
    ['溫暖', '親切柔和，適合陪伴'],
    ['Warm', 'Kind and close, good company'],
    ['あたたか', '親しみやすく、そばにいる声'],
    ['따뜻한', '다정하고 곁에 있는 듯한 목소리'],
  ],
  [
    'm002',
    ['低沉', '沉穩有磁性'],
    ['Deep', 'Low, steady and resonant'],
    ['低め', '落ち着いた響きのある声'],
    ['낮은', '차분하고 울림 있는 목소리'],
  ],
  [
    'm003',
    ['明亮', '清爽有朝氣'],
    ['Bright', 'Fresh and full of energy'],
    ['あかるい', 'さわやかで元気な声'],
    ['밝은', '산뜻하고 활기찬 목소리'],
  ],
  [
    'm004',
    ['成熟', '閱歷豐富，從容不迫'],
    ['Older', 'Experienced and unhurried'],
    ['大人っぽい', '経験を感じる、ゆったりした声'],
    ['성숙한', '연륜이 느껴지는 여유로운 목소리'],
  ],
  [
    'm005',
    ['輕柔', '輕聲細語，適合睡前'],
    ['Soft Tone', 'Almost a whisper, for late evenings'],
    ['やわらか', 'ささやくような、眠る前の声'],
    ['부드러운', '속삭이듯 잔잔한 목소리'],
  ],
  [
    'm006',
    ['流行', '年輕、有節奏感'],
    ['Pop Style', 'Young, with rhythm'],
    ['ポップ', '若々しくリズムのある声'],
    ['팝 스타일', '젊고 리듬감 있는 목소리'],
  ],
];

const FEMALE_VOICES: VoiceRow[] = [
  [
    'f001',
    ['慵懶', '漫不經心，帶點笑意'],
    ['Lazy', 'Relaxed, with a smile in it'],
    ['けだるい', '力の抜けた、笑みを含む声'],
    ['나른한', '느긋하고 웃음기 있는 목소리'],
  ],
  [
    'f002',
    ['清冷', '冷靜而清晰'],
    ['Cool', 'Calm and clear'],
    ['クール', '冷静で澄んだ声'],
    ['차분한', '침착하고 또렷한 목소리'],
  ],
  [
    'f003',
    ['輕柔', '溫和細膩'],
    ['Soft Tone', 'Gentle and delicate'],
    ['やわらか', '優しく繊細な声'],
    ['부드러운', '온화하고 섬세한 목소리'],
  ],
  [
    'f004',
    ['甜美', '甜而不膩'],
    ['Sweet', 'Sweet without being sugary'],
    ['甘い', '甘すぎない、かわいらしい声'],
    ['달콤한', '지나치지 않게 달콤한 목소리'],
  ],
  [
    'f005',
    ['活潑', '語速輕快，充滿好奇'],
    ['Lively', 'Quick and curious'],
    ['元気', 'テンポがよく好奇心いっぱいの声'],
    ['발랄한', '경쾌하고 호기심 많은 목소리'],
  ],
  [
    'f006',
    ['知性', '沉著、有說服力'],
    ['Mature', 'Composed and convincing'],
    ['落ち着いた', '知的で説得力のある声'],
    ['지적인', '침착하고 설득력 있는 목소리'],
  ],
];

const toLabelFields = ([name, desc]: VoiceLabel) => ({ name, desc });

const toVoice = ([id, zhTW, en, ja, ko]: VoiceRow): Voice => ({
  id,
  ...toLabelFields(zhTW),
  url: `${settings.mediaUrl}voices/${id}.mp3`,
  en: toLabelFields(en),
  ja: toLabelFields(ja),
  ko: toLabelFields(ko),
});

export const voices: VoiceList = {
  male: MALE_VOICES.map(toVoice),
  female: FEMALE_VOICES.map(toVoice),
};
