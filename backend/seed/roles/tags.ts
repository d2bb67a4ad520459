import type { Locale } from '../../http/texts';
import type { SeedRoleName } from './role';

/** Short tags for the published roles, one or two words each. */
export const roleTags: Record<Locale, Partial<Record<SeedRoleName, string[]>>> = {
  en: {
    ada: ['Adventure', 'Airship'],
    wren: ['Clocks', 'Wise'],
    iris: ['Night train', 'Discreet'],
    selma: ['By the sea', 'Hearty'],
    tobi: ['Books', 'Robot'],
    marlow: ['Mystery', 'Dry humour'],
  },
  'zh-TW': {
    ada: ['冒險', '飛船'],
    wren: ['鐘錶', '睿智'],
    iris: ['夜行列車', '體貼'],
    selma: ['海邊', '爽朗'],
    tobi: ['書', '機器人'],
    marlow: ['推理', '冷面笑匠'],
  },
  ja: {
    ada: ['冒険', '飛行船'],
    wren: ['時計', '物知り'],
    iris: ['夜行列車', '気配り'],
    selma: ['海辺', '豪快'],
    tobi: ['本', 'ロボット'],
    marlow: ['ミステリー', 'とぼけた味'],
  },
  ko: {
    ada: ['모험', '비행선'],
    wren: ['시계', '지혜로움'],
    iris: ['야간열차', '세심함'],
    selma: ['바닷가', '호탕함'],
    tobi: ['책', '로봇'],
    marlow: ['추리', '무뚝뚝한 유머'],
  },
  id: {
    ada: ['Petualangan', 'Kapal udara'],
    wren: ['Jam', 'Bijak'],
    iris: ['Kereta malam', 'Peka'],
    selma: ['Tepi laut', 'Riang'],
    tobi: ['Buku', 'Robot'],
    marlow: ['Misteri', 'Humor datar'],
  },
};
