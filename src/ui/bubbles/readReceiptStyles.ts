export const READ_RECEIPT_CODE_TO_STYLE = {
  read_style_hollow_circle: 'HOLLOW_CIRCLE',
  read_style_filled_circle: 'FILLED_CIRCLE',
  read_style_inline_check: 'INLINE_CHECK',
  read_style_sidebar_label: 'SIDEBAR_LABEL',
} as const;

export type ReadReceiptStyleKey =
  'default' | (typeof READ_RECEIPT_CODE_TO_STYLE)[keyof typeof READ_RECEIPT_CODE_TO_STYLE];

const isKnownCode = (code: string): code is keyof typeof READ_RECEIPT_CODE_TO_STYLE =>
  Object.hasOwn(READ_RECEIPT_CODE_TO_STYLE, code);

/**
 * Returns the style for a product code, or the default style if the code is missing or unknown to
 * this version of the app.
 */
export const resolveReadReceiptStyleFromCode = (code?: string | null): ReadReceiptStyleKey =>
  code && isKnownCode(code) ? READ_RECEIPT_CODE_TO_STYLE[code] : 'default';
