import type { Situation } from './Situation';
import { joinSentences } from './sentences';

/** No more bubbles than the user has asked for. What goes beyond joins the last one. */
export function limitBubbles(bubbles: string[], { system }: Situation): string[] {
  const [, least, most] = /数组包含 (\d+) 到 (\d+) /.exec(system) ?? [];
  if (!least || !most) return bubbles;
  // The prompt leaves the model some room on both sides of the user's number.
  const limit = Math.max(1, Math.floor((Number(least) + Number(most)) / 2));
  if (bubbles.length <= limit) return bubbles;
  const rest = bubbles.slice(limit - 1);
  return [...bubbles.slice(0, limit - 1), rest.reduce(joinSentences)];
}
