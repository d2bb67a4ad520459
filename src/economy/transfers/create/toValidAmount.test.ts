import { parseAmountToCents, toValidAmount } from './toValidAmount';

test.each([
  ['', '', undefined],
  ['.', '0.', undefined],
  ['007', '7', 700],
  ['000', '0', undefined],
  ['1.2.3', '1.23', 123],
  ['1.999', '1.99', 199],
  ['1234567890', '123456789', 12345678900],
  ['00.5', '00.5', 50],
  ['0.29', '0.29', 29],
  ['19.99', '19.99', 1999],
  ['￥1,234.5', '1234.5', 123450],
  ['999999999.99', '999999999.99', 99999999999],
])('the input "%s" becomes "%s", which is %s cents', (text, amount, cents) => {
  expect(toValidAmount(text)).toBe(amount);
  expect(parseAmountToCents(amount)).toBe(cents);
});
