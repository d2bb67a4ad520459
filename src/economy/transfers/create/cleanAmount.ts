const LONGEST_WHOLE = 9;
const DECIMALS = 2;

/** Makes an amount of whatever was typed or pasted. */
export function cleanAmount(text: string): string {
  const digits = text.replace(/[^\d.]/g, '').replace(/^\./, '0.');
  const [whole = '', ...decimals] = digits.split('.');
  if (decimals.length === 0) return whole.replace(/^0+(?=\d)/, '').slice(0, LONGEST_WHOLE);
  return `${whole.slice(0, LONGEST_WHOLE)}.${decimals.join('').slice(0, DECIMALS)}`;
}

/** Nothing for an amount that is none. */
export function toCents(amount: string): number | undefined {
  const cents = Math.round(Number(amount) * 100);
  return cents > 0 ? cents : undefined;
}
