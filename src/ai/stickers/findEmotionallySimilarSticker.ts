import { getArousal, getEmotions } from './stickerEmotions';

/** Higher than any difference in intensity, so that emotions in common matter most. */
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
  const wanted = getEmotions(text);
  if (wanted.length === 0) return undefined;
  const arousal = getArousal(text);

  let bestScore = 0;
  let best: Sticker[] = [];
  for (const sticker of stickers) {
    const emotions = getEmotions(sticker.name);
    const shared = wanted.filter((emotion) => emotions.includes(emotion)).length;
    if (shared === 0) continue;
    const score = SHARED_EMOTION_SCORE * shared - Math.abs(arousal - getArousal(sticker.name));
    if (score > bestScore) {
      bestScore = score;
      best = [sticker];
    } else if (score === bestScore) best.push(sticker);
  }
  return best[Math.min(Math.floor(random() * best.length), best.length - 1)];
}
