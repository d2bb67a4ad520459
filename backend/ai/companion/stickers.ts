import { giftedStickerCategories } from '../../stickers/catalogue';
import { painfulTopics, phrasebooks } from './phrases';
import type { Topic } from './phrases';
import { pickUnusedLine } from './pickUnusedLine';
import type { ParsedPrompt } from './ParsedPrompt';
import { findTopic } from './topics';

const COMFORT_STICKER_PATTERN = /抱抱|愛|爱/;
const SHYNESS_STICKER_PATTERN = /害羞|臉紅|脸红/;
const DELIGHT_STICKER_PATTERN = /開心|开心|大笑/;

/**
 * Patterns for the names of stickers, by topic. The names are in Simplified or Traditional Chinese.
 */
const stickerNamePatterns: Partial<Record<Topic, RegExp>> = {
  sadness: COMFORT_STICKER_PATTERN,
  heartbreak: COMFORT_STICKER_PATTERN,
  worry: COMFORT_STICKER_PATTERN,
  illness: COMFORT_STICKER_PATTERN,
  thanks: COMFORT_STICKER_PATTERN,
  affection: SHYNESS_STICKER_PATTERN,
  compliment: SHYNESS_STICKER_PATTERN,
  joy: DELIGHT_STICKER_PATTERN,
  laughter: DELIGHT_STICKER_PATTERN,
  bedtime: /晚安/,
};

interface Sticker {
  id: string;
  name: string;
}

const parseOfferedStickers = (system: string): Sticker[] => {
  const list = /### 可用表情列表\n(.+)/.exec(system)?.[1];
  return list ? (JSON.parse(list) as Sticker[]) : [];
};

const pickSticker = (stickers: Sticker[], spokenText: string) => {
  const name = pickUnusedLine(
    stickers.map((sticker) => sticker.name),
    spokenText,
  );
  const sticker = stickers.find((candidate) => candidate.name === name);
  return sticker ? [{ type: 'sticker', id: sticker.id, name }] : [];
};

/** Whether the sticker is friendly enough for a user who has asked for a sticker. */
const isFriendlySticker = ({ name }: Sticker): boolean => {
  const topic = findTopic(name, phrasebooks['zh-TW'].patterns);
  return !topic || !painfulTopics.has(topic);
};

/**
 * Returns a sticker for a user who has asked for one. Prefers the stickers that the prompt lists,
 * and otherwise uses one that every account has.
 */
export function chooseRequestedSticker({ system, spokenBefore }: ParsedPrompt) {
  const offered = parseOfferedStickers(system).filter(isFriendlySticker);
  const standard = giftedStickerCategories
    .flatMap((category) => category.stickers)
    .filter(isFriendlySticker);
  return pickSticker(offered.length > 0 ? offered : standard, spokenBefore);
}

/**
 * For about half of the messages about feelings, returns a list with one suitable sticker. Returns
 * an empty list for all other messages, or if the prompt offers no suitable sticker.
 */
export function chooseStickerForFeeling({ system, patterns, text, spokenBefore }: ParsedPrompt) {
  const topic = findTopic(text, patterns);
  const names = topic && stickerNamePatterns[topic];
  if (!names || Math.random() < 0.5) return [];
  const stickers = parseOfferedStickers(system).filter(
    ({ name }) => names.test(name) && !spokenBefore.includes(name),
  );
  return pickSticker(stickers, spokenBefore);
}
