import { AI_BEHAVIOR_CONFIG } from '../behaviorConfig';

/** A sticker that the prompt offers to the role. */
export interface PromptSticker {
  id: string;
  name: string;
}

function pickRandomStickers(stickers: readonly PromptSticker[]): PromptSticker[] {
  const remaining = [...stickers];
  const count = Math.min(remaining.length, AI_BEHAVIOR_CONFIG.STICKER_RANDOM_COUNT);
  if (count === remaining.length) return remaining;
  return Array.from({ length: count }, () => {
    const [picked] = remaining.splice(Math.floor(Math.random() * remaining.length), 1);
    return picked!;
  });
}

/**
 * Lists the stickers that the role can send. If there are too many, picks some at random. Returns
 * '' if there are none.
 */
export function describeStickers(stickers: readonly PromptSticker[]): string {
  const picked = pickRandomStickers(stickers).map(({ id, name }) => ({ id, name }));
  return picked.length > 0 ? `### 可用表情列表\n${JSON.stringify(picked)}` : '';
}
