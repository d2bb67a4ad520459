import { getTrimmedStringOrEmpty } from '@/core/app/json';
export interface GiftDetails {
  name: string;
  quantity: number;
  /** The sender's note, or ''. */
  message: string;
  /** The price of a single gift, in Pirra (the app's currency). */
  price?: number;
}

export const GIFT_REACTION_HINT = '〔請結合對方送的禮物與留言，自然地表達你的感受、感謝與喜悅〕';

/**
 * If the user writes no note for a gift, the app adds this default note. The list contains the note
 * in each language of the app.
 */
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

const toPositiveNumber = (value: unknown) =>
  typeof value === 'number' && Number.isFinite(value) && value > 0 ? value : undefined;

export const readGiftDetails = (action: Partial<Record<string, unknown>>): GiftDetails => ({
  name:
    getTrimmedStringOrEmpty(action.name) || getTrimmedStringOrEmpty(action.productCode) || '禮物',
  quantity: Math.floor(toPositiveNumber(action.quantity) ?? 1) || 1,
  message: getTrimmedStringOrEmpty(action.message),
  price: toPositiveNumber(action.price),
});

/**
 * Describes all gifts with the same name, for example as "Rose x3". Leaves out the price if the
 * gifts had different prices.
 */
function describeGiftGroup(name: string, gifts: readonly GiftDetails[]): string {
  const count = gifts.reduce((sum, { quantity }) => sum + quantity, 0);
  const prices = new Set(gifts.flatMap(({ price }) => price ?? []));
  const price = prices.size === 1 ? `（单价 ${[...prices][0]} pirra）` : '';
  return `${name} x${count}${price}`;
}

/** Describes consecutive gifts in one line. */
export function formatAggregatedGiftSends(
  gifts: readonly GiftDetails[],
  { reactionHint = false }: { reactionHint?: boolean } = {},
): string {
  const names = [...new Set(gifts.map(({ name }) => name))];
  const groups = names.map((name) =>
    describeGiftGroup(
      name,
      gifts.filter((gift) => gift.name === name),
    ),
  );
  const notes = new Set(
    gifts.map(({ message }) => message).filter((note) => note && !isDefaultGiftNote(note)),
  );
  const notesText = notes.size > 0 ? `，留言：${[...notes].join('；')}` : '';
  return `（禮物：${groups.join('、')}${notesText}）${reactionHint ? GIFT_REACTION_HINT : ''}`;
}
