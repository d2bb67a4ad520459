import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import { giftCartAtom, store } from '@/core/state';
import { toast } from '@/platform/toast';
import { addGiftToCart } from './addGiftToCart';
import { type CartRow, toCartRows, toGiftsToBuy } from './screen/cartRows';

const click = jest.spyOn(sensorTrack, 'click').mockImplementation();

beforeEach(async () => {
  await i18n.changeLanguage('en');
  jest.useFakeTimers();
  jest.clearAllMocks();
});
afterEach(() => {
  // Texts rest for a while after they were shown.
  jest.runAllTimers();
  jest.useRealTimers();
});

type Change = Parameters<typeof addGiftToCart>[1];

test.each<[string, number, Change, number | undefined, number, string | null]>([
  ['a first one', 0, 1, undefined, 1, 'Added to cart'],
  ['one that is not sold this week', 0, 1, 0, 0, "You've reached this week's limit for this gift~"],
  ['one more than the week allows', 3, 1, 3, 3, "You've reached this week's limit for this gift~"],
  ['fewer, though still too many', 5, (count) => count - 1, 2, 4, null],
  ['the last one that fits', 89, 1, Infinity, 90, 'Added to cart'],
  ['one too many for the cart', 90, 1, Infinity, 90, 'Your cart is full'],
  ['fewer from a full cart', 90, -1, undefined, 89, null],
  ['as many as before', 2, (count) => count, undefined, 2, null],
  ['none', 2, () => 0, undefined, 0, null],
  ['less than none', 0, -1, undefined, 0, null],
])('%s', (_, before, change, weeklyLimit, after, words) => {
  // Ten of a gift that the shop no longer has count too.
  store.set(giftCartAtom, new Map([['gone', 10], ...(before ? [['heart', before] as const] : [])]));
  addGiftToCart('heart', change, { weeklyLimit });
  expect(store.get(giftCartAtom).get('heart') ?? 0).toBe(after);
  const told = [...jest.mocked(toast.success).mock.calls, ...jest.mocked(toast.error).mock.calls];
  expect(told.map(([text]) => text)).toEqual(words ? [words] : []);
  expect(click).toHaveBeenCalledTimes(typeof change === 'number' && after > before ? 1 : 0);
});

test('ten quick presses add ten, and say so twice', () => {
  store.set(giftCartAtom, new Map());
  for (let i = 0; i < 10; i += 1) addGiftToCart('heart');
  expect(store.get(giftCartAtom).get('heart')).toBe(10);
  expect(toast.success).toHaveBeenCalledTimes(1);
  jest.advanceTimersByTime(5000);
  expect(toast.success).toHaveBeenCalledTimes(2);
});

const field = (key: string) => ({ key, placeholder: '', required: false, maxLength: 20 });
const gift = (id: string, fields: string[] = []) => ({
  ...{ id, code: id, name: id, description: '', price: 1, image: 1, detailImage: 1, sold: '' },
  ...{ weeklyLimit: Infinity, extraFields: fields.map(field) },
});

test('the newest gift stands first, and each gets the extra text under its own key', () => {
  store.set(giftCartAtom, new Map());
  ['12', '3', 'gone', '7'].forEach((id) => addGiftToCart(id));
  const shelf = [gift('3', ['owner', 'other']), gift('7'), gift('12', ['name'])];
  const rows: CartRow[] = toCartRows(store.get(giftCartAtom), shelf);
  expect(rows.map(({ id }) => id)).toEqual(['7', '3', '12']);

  const extrasOf = (text: string) => {
    const { items, giftParamsItems } = toGiftsToBuy(rows, text);
    return [items, giftParamsItems].map((list) => list.map(({ extraFields }) => extraFields));
  };
  const both = (text: string) => [undefined, { owner: text }, { name: text }];
  expect(extrasOf('Ben')).toEqual([both('Ben'), both('Ben')]);
  expect(extrasOf('')).toEqual([[undefined, undefined, undefined], both('')]);
});
