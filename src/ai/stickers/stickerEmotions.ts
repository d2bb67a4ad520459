/*
 * Finds the emotions in Chinese texts, simplified or traditional. If a role requests a sticker that
 * does not exist, the app sends another one with a similar emotion.
 */

const EMOTION_WORDS = {
  joy: '开心 開心 高兴 高興 快乐 快樂 兴奋 興奮 激动 激動 欣喜 喜悦 喜悅 幸福 得意 雀跃 雀躍 欢呼 歡呼 庆祝 慶祝 大笑 哈哈',
  sadness: '失落 难过 難過 伤心 傷心 悲伤 悲傷 沮丧 沮喪 委屈 大哭 流泪 流淚 泪目 淚目',
  anger: '生气 生氣 愤怒 憤怒 恼火 惱火 不爽 抓狂 暴怒 火大 你给我等着 你給我等著',
  fear: '害怕 恐惧 恐懼 紧张 緊張 担心 擔心 惊恐 驚恐 发抖 發抖',
  surprise: '惊讶 驚訝 震惊 震驚 吃惊 吃驚 惊喜 驚喜 目瞪口呆',
  affection: '爱你 愛你 爱心 愛心 喜欢 喜歡 亲亲 親親 抱抱 拥抱 擁抱 送花 心动 心動',
  embarrassment: '害羞 脸红 臉紅 尴尬 尷尬 无语 無語 社死',
  calm: '无奈 無奈 叹气 嘆氣 冷静 冷靜 平静 平靜 淡定',
} as const;

type Emotion = keyof typeof EMOTION_WORDS;

const EMOTION_WORD_LISTS = Object.entries(EMOTION_WORDS).map(
  ([emotion, words]) => [emotion as Emotion, words.split(' ')] as const,
);

/** Phrases that contain a word for joy but mean the opposite. */
const NEGATED_JOY_PHRASES = '不开心 不開心 不高兴 不高興 不快乐 不快樂'.split(' ');

/**
 * The emotional intensity of words, from 0 to 1. If a text contains several of these words, the
 * first entry in this list is used.
 */
const INTENSITIES_BY_WORDS: readonly (readonly [words: string, value: number])[] = [
  ['平静 平靜', 0.1],
  ['幸福', 0.4],
  ['快乐 快樂', 0.55],
  ['开心 開心', 0.6],
  ['高兴 高興', 0.65],
  ['欣喜', 0.75],
  ['雀跃 雀躍', 0.8],
  ['兴奋 興奮', 0.85],
  ['激动 激動', 1],
];
const DEFAULT_INTENSITY = 0.5;

const normalizeText = (text?: string): string => (text ?? '').trim().toLowerCase();

const includesAny = (text: string, words: readonly string[]): boolean =>
  words.some((word) => text.includes(word));

export function getEmotions(text?: string): Emotion[] {
  const words = normalizeText(text);
  if (includesAny(words, NEGATED_JOY_PHRASES)) return ['sadness'];
  return EMOTION_WORD_LISTS.filter(([, known]) => includesAny(words, known)).map(
    ([emotion]) => emotion,
  );
}

export function getEmotionalIntensity(text?: string): number {
  const words = normalizeText(text);
  return (
    INTENSITIES_BY_WORDS.find(([known]) => includesAny(words, known.split(' ')))?.[1] ??
    DEFAULT_INTENSITY
  );
}
