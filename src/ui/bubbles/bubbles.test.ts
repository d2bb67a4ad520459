import {
  BUBBLE_CODE_TO_THEME,
  getBubbleSlices,
  resolveReadReceiptStyleFromCode,
  THEME_TO_BUBBLE_CODE_FOLDER,
} from '.';
import { BUBBLE_IMAGES } from './bubbleImages';

/** In tests a picture is an object with the path of its file. */
const path = (image: number) => (image as unknown as { testUri: string }).testUri;

test("each theme's pictures lie in its store code's folder, in their order", () => {
  const codes = Object.fromEntries(
    Object.entries(BUBBLE_CODE_TO_THEME).map(([code, theme]) => [theme, code]),
  );
  const themes = Object.keys(THEME_TO_BUBBLE_CODE_FOLDER) as (keyof typeof BUBBLE_IMAGES)[];
  expect(themes).toHaveLength(10);
  for (const theme of themes) {
    expect(THEME_TO_BUBBLE_CODE_FOLDER[theme]).toBe(codes[theme]);
    for (const side of ['role', 'user'] as const) {
      BUBBLE_IMAGES[theme][side].forEach((image, at) => {
        expect(path(image)).toMatch(`chat-bubbles/${codes[theme]}/${side}/slice-${at + 1}.png`);
      });
    }
  }
});

test('slices by their place, and none for the drawn theme', () => {
  const slices = getBubbleSlices('mint', 'user')!;
  expect([slices.topLeft, slices.left, slices.bottomRight].map(path)).toEqual([
    expect.stringMatching('chat_bubble_mint/user/slice-1.png'),
    expect.stringMatching('chat_bubble_mint/user/slice-4.png'),
    expect.stringMatching('chat_bubble_mint/user/slice-9.png'),
  ]);
  expect(getBubbleSlices('deep-sea-gradient', 'user')).toBeUndefined();
});

test.each([
  ['read_style_inline_check', 'INLINE_CHECK'],
  ['', 'default'],
  [undefined, 'default'],
  ['toString', 'default'],
])('receipt style %s', (code, style) => {
  expect(resolveReadReceiptStyleFromCode(code)).toBe(style);
});
