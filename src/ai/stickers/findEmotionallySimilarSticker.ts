import { getEmotions, getIntensity } from './stickerEmotions';

/**
 * The score of each shared emotion. Higher than any difference in intensity, so that shared
 * emotions count most.
 */
const SHARED_EMOTION_SCORE = 10;

/**
 * Returns the sticker whose name is closest to a text in emotion and intensity. Chooses at random
 * between equal matches.
 */
export function findEmotionallySimilarSticker<Sticker extends { name?: string }>(
  text: string,
  stickers: readonly Sticker[],
  random: () => number = Math.random,
): Sticker | undefined {
  const textEmotions = getEmotions(text);
  if (textEmotions.length === 0) return undefined;
  const arousal = getIntensity(text);

  let bestScore = 0;
  let bestStickers: Sticker[] = [];
  for (const sticker of stickers) {
    const emotions = getEmotions(sticker.name);
    const sharedCount = textEmotions.filter((emotion) => emotions.includes(emotion)).length;
    if (sharedCount === 0) continue;
    const score =
      SHARED_EMOTION_SCORE * sharedCount - Math.abs(arousal - getIntensity(sticker.name));
    if (score > bestScore) {
      bestScore = score;
      bestStickers = [sticker];
    } else if (score === bestScore) bestStickers.push(sticker);
  }
  return bestStickers[
    Math.min(Math.floor(random() * bestStickers.length), bestStickers.length - 1)
  ];
}
