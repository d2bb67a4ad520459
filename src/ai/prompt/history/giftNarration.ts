import { toWords } from '@/core/app/json';
export interface PromptGift {
  name: string;
  quantity: number;
  /** The giver's note, or empty. */
  message: string;
  /** Of one, in Pirra. */
  price?: number;
}

export const GIFT_REACTION_HINT = '〔請結合對方送的禮物與留言，自然地表達你的感受、感謝與喜悅〕';

/** The note of those who wrote none. It was sent in the giver's interface language of that time. */
const DEFAULT_GIFT_NOTES = [
  '愿世间所有的美好都属于你~',
  '願世間所有的美好都屬於你~',
  'May all the beauty in the world be yours~',
  '世界中の素敵なことがあなたに訪れますように~',
  '세상의 모든 아름다움이 당신의 것이기를~',
  'Semoga semua keindahan dunia menjadi milikmu~',
];

export const isDefaultGiftNote = (text: string): boolean =>
  DEFAULT_GIFT_NOTES.includes(text.trim());

const toPositive = (value: unknown) =>
  typeof value === 'number' && Number.isFinite(value) && value > 0 ? value : undefined;

export const toPromptGift = (action: Partial<Record<string, unknown>>): PromptGift => ({
  name: toWords(action.name) || toWords(action.productCode) || '禮物',
  quantity: Math.floor(toPositive(action.quantity) ?? 1) || 1,
  message: toWords(action.message),
  price: toPositive(action.price),
});

/** Adds up the gifts of one name. Prices that differ leave the name without one. */
function describeGroup(name: string, gifts: readonly PromptGift[]): string {
  const count = gifts.reduce((sum, { quantity }) => sum + quantity, 0);
  const prices = new Set(gifts.flatMap(({ price }) => price ?? []));
  const price = prices.size === 1 ? `（单价 ${[...prices][0]} pirra）` : '';
  return `${name} x${count}${price}`;
}

/** One line on gifts that were sent in a row. */
export function formatAggregatedGiftSends(
  gifts: readonly PromptGift[],
  { reactionHint = false }: { reactionHint?: boolean } = {},
): string {
  const names = [...new Set(gifts.map(({ name }) => name))];
  const groups = names.map((name) =>
    describeGroup(
      name,
      gifts.filter((gift) => gift.name === name),
    ),
  );
  const notes = new Set(
    gifts.map(({ message }) => message).filter((note) => note && !isDefaultGiftNote(note)),
  );
  const remark = notes.size > 0 ? `，留言：${[...notes].join('；')}` : '';
  return `（禮物：${groups.join('、')}${remark}）${reactionHint ? GIFT_REACTION_HINT : ''}`;
}
