import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import { atomStore, giftCartAtom } from '@/core/state';
import { toast } from '@/platform/toast';
import { addGiftToCart } from './addGiftToCart';
import { toCheckoutGifts } from '../purchase/checkoutGifts';
import { type CartRow, toCartRows } from './screen/cartRows';

const click = jest.spyOn(sensorTrack, 'click').mockImplementation();

beforeEach(async () => {
  await i18n.changeLanguage('en');
  jest.useFakeTimers();
  jest.clearAllMocks();
});
afterEach(() => {
  // Toasts are throttled. Run all timers, so that the next test can show toasts immediately.
  jest.runAllTimers();
  jest.useRealTimers();
});

type Change = Parameters<typeof addGiftToCart>[1];

test.each<[string, number, Change, number | undefined, number, string | null]>([
  ['adds a first unit', 0, 1, undefined, 1, 'Added to cart'],
  [
    'refuses a gift that is sold out for this week',
    0,
    1,
    0,
    0,
    "You've reached this week's limit for this gift~",
  ],
  [
    'refuses more units than the weekly limit',
    3,
    1,
    3,
    3,
    "You've reached this week's limit for this gift~",
  ],
  [
    'allows fewer units, even if they still exceed the weekly limit',
    5,
    (count) => count - 1,
    2,
    4,
    null,
  ],
  ['adds the last unit that fits into the cart', 89, 1, Infinity, 90, 'Added to cart'],
  ['refuses another unit if the cart is full', 90, 1, Infinity, 90, 'Your cart is full'],
  ['removes a unit from a full cart', 90, -1, undefined, 89, null],
  ['keeps the quantity without a toast', 2, (count) => count, undefined, 2, null],
  ['removes a gift with a quantity of 0', 2, () => 0, undefined, 0, null],
  ['ignores a negative quantity', 0, -1, undefined, 0, null],
])('addGiftToCart %s', (_, before, change, weeklyLimit, after, words) => {
  // A cart holds at most 100 gifts, including gifts that are no longer on sale. Put 10 such gifts
  // into the cart, so that only 90 others fit.
  atomStore.set(
    giftCartAtom,
    new Map([['gone', 10], ...(before ? [['heart', before] as const] : [])]),
  );
  addGiftToCart('heart', change, { weeklyLimit });
  expect(atomStore.get(giftCartAtom).get('heart') ?? 0).toBe(after);
  const shownToasts = [
    ...jest.mocked(toast.success).mock.calls,
    ...jest.mocked(toast.error).mock.calls,
  ];
  expect(shownToasts.map(([text]) => text)).toEqual(words ? [words] : []);
  expect(click).toHaveBeenCalledTimes(typeof change === 'number' && after > before ? 1 : 0);
});

test('ten quick presses add ten units, and show only two toasts', () => {
  atomStore.set(giftCartAtom, new Map());
  for (let i = 0; i < 10; i += 1) addGiftToCart('heart');
  expect(atomStore.get(giftCartAtom).get('heart')).toBe(10);
  expect(toast.success).toHaveBeenCalledTimes(1);
  jest.advanceTimersByTime(5000);
  expect(toast.success).toHaveBeenCalledTimes(2);
});

const field = (key: string) => ({ key, placeholder: '', required: false, maxLength: 20 });
const gift = (id: string, fields: string[] = []) => ({
  ...{ id, code: id, name: id, description: '', price: 1, image: 1, detailImage: 1, sold: '' },
  ...{ weeklyLimit: Infinity, extraFields: fields.map(field) },
});

test('the newest gift is first, and each gift gets the extra text under its own key', () => {
  atomStore.set(giftCartAtom, new Map());
  ['12', '3', 'gone', '7'].forEach((id) => addGiftToCart(id));
  const giftsOnSale = [gift('3', ['owner', 'other']), gift('7'), gift('12', ['name'])];
  const rows: CartRow[] = toCartRows(atomStore.get(giftCartAtom), giftsOnSale);
  expect(rows.map(({ id }) => id)).toEqual(['7', '3', '12']);

  const getExtraFields = (text: string) => {
    const { items, giftParamsItems } = toCheckoutGifts(rows, text);
    return [items, giftParamsItems].map((list) => list.map(({ extraFields }) => extraFields));
  };
  const both = (text: string) => [undefined, { owner: text }, { name: text }];
  expect(getExtraFields('Ben')).toEqual([both('Ben'), both('Ben')]);
  expect(getExtraFields('')).toEqual([[undefined, undefined, undefined], both('')]);
});
