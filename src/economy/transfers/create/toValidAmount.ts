const MAX_DIGITS_BEFORE_DECIMAL_POINT = 9;
const MAX_DIGITS_AFTER_DECIMAL_POINT = 2;

/**
 * Removes everything that cannot be part of an amount from typed or pasted text, such as letters
 * and a third decimal.
 */
export function toValidAmount(text: string): string {
  const digits = text.replace(/[^\d.]/g, '').replace(/^\./, '0.');
  const [wholeDigits = '', ...decimals] = digits.split('.');
  if (decimals.length === 0)
    return wholeDigits.replace(/^0+(?=\d)/, '').slice(0, MAX_DIGITS_BEFORE_DECIMAL_POINT);
  return `${wholeDigits.slice(0, MAX_DIGITS_BEFORE_DECIMAL_POINT)}.${decimals.join('').slice(0, MAX_DIGITS_AFTER_DECIMAL_POINT)}`;
}

export function parseAmountToCents(amount: string): number | undefined {
  const cents = Math.round(Number(amount) * 100);
  return cents > 0 ? cents : undefined;
}
