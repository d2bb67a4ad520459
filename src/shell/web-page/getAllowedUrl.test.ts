import { getAllowedUrl } from './getAllowedUrl';

jest.mock('@/ui/kit', () => jest.requireActual('@/ui/kit/shared/webPages'));

test.each([
  ['https://example.com/a?b=c', 'https://example.com/a?b=c'],
  ['/privacy', '/privacy'],
  ['javascript:alert(document.cookie)', undefined],
  ['data:text/html,<script>alert(1)</script>', undefined],
  ['file:///etc/passwd', undefined],
  ['', undefined],
  [undefined, undefined],
])('the route parameter %s loads %s', (address, expected) => {
  expect(getAllowedUrl(address)).toBe(expected);
});
