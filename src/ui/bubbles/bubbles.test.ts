import {
  BUBBLE_CODE_TO_THEME,
  getBubbleSlices,
  resolveReadReceiptStyleFromCode,
  THEME_TO_BUBBLE_CODE_FOLDER,
} from '.';
import { BUBBLE_IMAGES } from './bubbleImages';

/** In tests, `require` of an image returns an object with the file's path. */
const path = (image: number) => (image as unknown as { testUri: string }).testUri;

test("each theme uses the images in its product code's folder, in the right order", () => {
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

test('returns the slices by position, and none for the theme drawn in code', () => {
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
])('the read receipt style of code %s is %s', (code, style) => {
  expect(resolveReadReceiptStyleFromCode(code)).toBe(style);
});
