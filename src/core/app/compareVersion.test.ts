import { compareVersion } from './compareVersion';

jest.mock('./appConfig', () => ({ APP_CONFIG: { version: '1.13.0' } }));

test.each([
  ['1.13.1', 1],
  ['2.0.0', 1],
  ['1.12.9', -1],
  ['1.9.0', -1],
  ['1.13.0', 0],
  ['1.13', 0],
  ['1.x.1', 1],
  ['1.13.0.7', 0],
  ['latest', 0],
])('%s compared with 1.13.0 is %i', (version, expected) => {
  expect(compareVersion(version)).toBe(expected);
});
