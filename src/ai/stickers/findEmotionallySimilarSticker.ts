import { getEmotionalIntensity, getEmotions } from './stickerEmotions';

/**
 * The score for each emotion that two texts share. Higher than any difference in intensity, so that
 * a shared emotion always counts more than a similar intensity.
 */
const SHARED_EMOTION_SCORE = 10;

/**
 * Returns the sticker whose name is closest to a text in emotion and intensity. Chooses at random
 * between equally close stickers.
 */
export function findEmotionallySimilarSticker<Sticker extends { name?: string }>(
  text: string,
  stickers: readonly Sticker[],
  random: () => number = Math.random,
): Sticker | undefined {
  const textEmotions = getEmotions(text);
  if (textEmotions.length === 0) return undefined;
  const arousal = getEmotionalIntensity(text);

  let bestScore = 0;
  let bestStickers: Sticker[] = [];
  for (const sticker of stickers) {
    const emotions = getEmotions(sticker.name);
    const sharedCount = textEmotions.filter((emotion) => emotions.includes(emotion)).length;
    if (sharedCount === 0) continue;
    const score =
      SHARED_EMOTION_SCORE * sharedCount - Math.abs(arousal - getEmotionalIntensity(sticker.name));
    if (score > bestScore) {
      bestScore = score;
      bestStickers = [sticker];
    } else if (score === bestScore) bestStickers.push(sticker);
  }
  return bestStickers[
    Math.min(Math.floor(random() * bestStickers.length), bestStickers.length - 1)
  ];
}
