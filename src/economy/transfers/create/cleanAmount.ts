const LONGEST_WHOLE = 9;
const DECIMALS = 2;

/** Turns typed or pasted text into a valid amount. */
export function cleanAmount(text: string): string {
  const digits = text.replace(/[^\d.]/g, '').replace(/^\./, '0.');
  const [whole = '', ...decimals] = digits.split('.');
  if (decimals.length === 0) return whole.replace(/^0+(?=\d)/, '').slice(0, LONGEST_WHOLE);
  return `${whole.slice(0, LONGEST_WHOLE)}.${decimals.join('').slice(0, DECIMALS)}`;
}

/** Returns the amount in cents, or undefined if it is not positive. */
export function toCents(amount: string): number | undefined {
  const cents = Math.round(Number(amount) * 100);
  return cents > 0 ? cents : undefined;
}
